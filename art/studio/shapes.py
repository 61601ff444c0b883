"""Soft solids: build a shape from distance functions, get a smooth Blender mesh.

Every shape is an S: a function from points (N,3) to signed distance.
Join with `a | b` (hard), `melt(a, b, k)` (soft fillet k), cut with `a - b` or `carve(a, b, k)`,
place with .at() .rot() .scale(), mirror with .mirror(). `mesh(shape, ...)` makes the object.
"""

import math
import numpy as np
from studio.outlines import *
from studio.meshes import *


class S:
    def __init__(self, f):
        self.f = f

    def __call__(self, p):
        return self.f(p)

    def at(self, x=0, y=0, z=0):
        o = np.array([x, y, z], F)
        return S(lambda p: self.f(p - o))

    def rot(self, x=0, y=0, z=0):
        """Euler XYZ in degrees, turned about the origin."""
        m = rotm(x, y, z)
        return S(lambda p: self.f(p @ m))

    def scale(self, s):
        return S(lambda p: self.f(p / s) * s)

    def stretch(self, x=1, y=1, z=1):
        k = np.array([x, y, z], F)
        m = min(x, y, z)
        return S(lambda p: self.f(p / k) * m)

    def mirror(self, axis=0, k=0.0):
        """Fold space: what stands at +axis also appears at -axis; k rounds the fold."""

        def f(p):
            q = p.copy()
            a = np.abs(q[:, axis])
            q[:, axis] = np.sqrt(a * a + k * k) if k else a
            return self.f(q)

        return S(f)

    def ring(self, n, phase=0.0):
        """n copies about the z axis; build the copy round +x."""
        w = 2 * math.pi / n

        def f(p):
            a = np.arctan2(p[:, 1], p[:, 0]) - phase
            r = np.hypot(p[:, 0], p[:, 1])
            a = a - w * np.round(a / w)
            return self.f(np.stack([r * np.cos(a), r * np.sin(a), p[:, 2]], 1).astype(F))

        return S(f)

    def flute(self, n=8, depth=0.1):
        """Melon ribs round the z axis, as on Persian domes."""

        def f(p):
            a = np.arctan2(p[:, 1], p[:, 0])
            k = 1 - depth * (1 - np.sqrt(np.abs(np.cos(a * n / 2)) + 0.02))
            q = p.copy()
            q[:, 0] /= k
            q[:, 1] /= k
            return self.f(q) * (1 - depth)

        return S(f)

    def taper(self, z0, z1, s0, s1):
        """Scale x and y from s0 at z0 to s1 at z1."""

        def f(p):
            t = np.clip((p[:, 2] - z0) / (z1 - z0), 0, 1)
            s = s0 + (s1 - s0) * t
            q = p.copy()
            q[:, 0] /= s
            q[:, 1] /= s
            return self.f(q) * min(s0, s1, 1)

        return S(f)

    def bend(self, k, axis=0):
        """Bend upwards-growing shapes toward +axis: offset = k*z*z."""

        def f(p):
            q = p.copy()
            q[:, axis] -= k * p[:, 2] * np.abs(p[:, 2])
            return self.f(q) * 0.8

        return S(f)

    def grow(self, r):
        return S(lambda p: self.f(p) - r)

    def shell(self, t):
        return S(lambda p: np.abs(self.f(p)) - t)

    def __or__(self, o):
        return S(lambda p: np.minimum(self.f(p), o.f(p)))

    def __and__(self, o):
        return S(lambda p: np.maximum(self.f(p), o.f(p)))

    def __sub__(self, o):
        return S(lambda p: np.maximum(self.f(p), -o.f(p)))


def rotm(x, y, z):
    x, y, z = map(math.radians, (x, y, z))
    c, s = math.cos, math.sin
    rx = np.array([[1, 0, 0], [0, c(x), -s(x)], [0, s(x), c(x)]])
    ry = np.array([[c(y), 0, s(y)], [0, 1, 0], [-s(y), 0, c(y)]])
    rz = np.array([[c(z), -s(z), 0], [s(z), c(z), 0], [0, 0, 1]])
    return (rz @ ry @ rx).astype(F)


def smin(a, b, k):
    h = np.maximum(k - np.abs(a - b), 0) / k
    return np.minimum(a, b) - h * h * k * 0.25


def melt(*parts):
    """melt(a, b, c, ..., k): soft union with fillet k (last argument)."""
    *s, k = parts

    def f(p):
        d = s[0](p)
        for q in s[1:]:
            d = smin(d, q(p), k)
        return d

    return S(f)


def carve(a, b, k=0.02):
    return S(lambda p: -smin(-a(p), b(p), k))


def common(a, b, k=0.02):
    return S(lambda p: -smin(-a(p), -b(p), k))


def sphere(r):
    return S(lambda p: np.linalg.norm(p, axis=1) - r)


def ellipsoid(x, y, z):
    r = np.array([x, y, z], F)

    def f(p):
        a = np.linalg.norm(p / r, axis=1)
        b = np.linalg.norm(p / (r * r), axis=1)
        return a * (a - 1) / np.maximum(b, 1e-6)

    return S(f)


def capsule(a, b, ra, rb=None):
    a = np.array(a, F)
    b = np.array(b, F)
    rb = ra if rb is None else rb
    ab = b - a
    l2 = float(ab @ ab)

    def f(p):
        t = np.clip(((p - a) @ ab) / l2, 0, 1)
        return np.linalg.norm(p - a - t[:, None] * ab, axis=1) - (ra + (rb - ra) * t)

    return S(f)


def tube(pts, r, k=0.0):
    """Chain of capsules; r is one radius or one per point."""
    rs = r if hasattr(r, '__len__') else [r] * len(pts)
    c = [capsule(pts[i], pts[i + 1], rs[i], rs[i + 1]) for i in range(len(pts) - 1)]
    return melt(*c, k) if k else S(lambda p: np.min([q(p) for q in c], axis=0))


def box(x, y, z, r=0.05):
    """Full sizes, edges rounded by r."""
    h = np.array([x / 2 - r, y / 2 - r, z / 2 - r], F)

    def f(p):
        q = np.abs(p) - h
        return np.linalg.norm(np.maximum(q, 0), axis=1) + np.minimum(q.max(1), 0) - r

    return S(f)


def cyl(r, h, e=0.03, r2=None):
    """Upright cylinder from z=0 to z=h, edge rounding e, optional top radius."""
    return lathe([(0, 0), (r, 0), (r if r2 is None else r2, h), (0, h)], e)


def torus(R, r):
    return S(lambda p: np.hypot(np.hypot(p[:, 0], p[:, 1]) - R, p[:, 2]) - r)


def plane(n=(0, 0, 1), d=0.0):
    n = np.array(n, F)
    n = n / np.linalg.norm(n)
    return S(lambda p: p @ n - d)


def lathe(profile, e=0.03):
    """Turn a (radius, z) outline round the z axis; e rounds its corners. To melt with others;
    for a plain turned part use turn(), which is faster."""
    full = mirrored(profile, e)
    return S(lambda p: poly2(np.hypot(p[:, 0], p[:, 1]), p[:, 2], full))


def prism(pts, h, e=0.03):
    """Outline in x,y pulled up from z=-h/2 to h/2 with rounded edges e."""
    pts = fillet(pts, e)

    def f(p):
        d = poly2(p[:, 0], p[:, 1], pts) + e
        w = np.abs(p[:, 2]) - (h / 2 - e)
        return np.minimum(np.maximum(d, w), 0) + np.hypot(np.maximum(d, 0), np.maximum(w, 0)) - e

    return S(f)
