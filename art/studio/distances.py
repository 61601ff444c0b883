"""Signed distance shapes and a surface-net mesher. Points are (n, 3): x left, y up, z forward."""

import numpy as np


def vec(*a):
    return np.array(a, float)


def length(p):
    return np.sqrt((p * p).sum(-1))


def unit(v):
    v = np.asarray(v, float)
    return v / np.maximum(np.linalg.norm(v, axis=-1, keepdims=True), 1e-12)


def step(a, b, x):
    t = np.clip((x - a) / (b - a), 0, 1)
    return t * t * (3 - 2 * t)


def ball(p, c, r, frame=None):
    """Ellipsoid; r is a number or three half axes; frame = three rows of axes."""
    q = p - np.asarray(c, float)
    q = q if frame is None else q @ np.asarray(frame).T
    r = np.broadcast_to(np.asarray(r, float), 3)
    k0 = length(q / r)
    k1 = length(q / (r * r))
    return np.where(k1 > 1e-9, k0 * (k0 - 1) / np.maximum(k1, 1e-9), -r.min())


def limb(p, a, b, ra, rb=None, flat=None):
    """Capsule from a to b with a radius at each end. flat=(direction, factor) squashes it along a direction."""
    a = np.asarray(a, float)
    b = np.asarray(b, float)
    rb = ra if rb is None else rb
    q = p - a
    d = b - a
    if flat is not None:
        n = unit(flat[0])
        q = q + np.outer(q @ n, n) * (1 / flat[1] - 1)
        d = d + n * (d @ n) * (1 / flat[1] - 1)
    t = np.clip(q @ d / max(d @ d, 1e-12), 0, 1)
    return length(q - t[:, None] * d) - (ra + (rb - ra) * t)


def chain(p, pts, radii, k=0.01):
    """Limbs through several points, softly joined."""
    d = limb(p, pts[0], pts[1], radii[0], radii[1])
    for i in range(1, len(pts) - 1):
        d = join(d, limb(p, pts[i], pts[i + 1], radii[i], radii[i + 1]), k)
    return d


def box(p, c, half, r, frame=None):
    """Rounded box; frame = three rows of axes."""
    q = p - np.asarray(c, float)
    if frame is not None:
        q = q @ np.asarray(frame, float).T
    q = np.abs(q) - (np.asarray(half, float) - r)
    return length(np.maximum(q, 0)) + np.minimum(q.max(-1), 0) - r


def tube(p, a, b, ra, rb, r=0.012, squash=1.0):
    """Cone with flat, rounded ends: sleeves, trouser legs, cuffs. squash scales its depth (z)."""
    a = np.asarray(a, float)
    b = np.asarray(b, float)
    d = b - a
    h = np.linalg.norm(d)
    d = d / h
    q = p - a
    q = q * vec(1, 1, 1 / squash)
    t = q @ d
    rad = length(q - t[:, None] * d)
    k = np.clip(t / h, 0, 1)
    x = rad - (ra + (rb - ra) * k) + r
    y = np.abs(t - h / 2) - h / 2 + r
    return np.minimum(np.maximum(x, y), 0) + np.sqrt(np.maximum(x, 0) ** 2 + np.maximum(y, 0) ** 2) - r


def join(a, b, k=0.02):
    """Soft union."""
    h = np.maximum(k - np.abs(a - b), 0) / k
    return np.minimum(a, b) - h * h * k / 4


def cut(a, b, k=0.01):
    """a without b, soft edge."""
    return -join(-a, b, k)


def both(a, b, k=0.01):
    return -join(-a, -b, k)


def gradient(f, p, e=1e-3):
    """Outward normals, four samples (tetrahedron)."""
    g = 0
    for s in ((1, -1, -1), (-1, -1, 1), (-1, 1, -1), (1, 1, 1)):
        s = vec(*s)
        g = g + s * f(p + s * e)[:, None]
    return unit(g)


def settle(f, p, n=3, limit=0.01):
    """Pull points onto the surface."""
    for _ in range(n):
        p = p - gradient(f, p) * np.clip(f(p), -limit, limit)[:, None] * 0.9
    return p


def mesh(f, lo, hi, h):
    """Surface nets: one vertex per crossed cell, one quad per crossed edge. Returns points, quads."""
    lo = np.asarray(lo, float)
    hi = np.asarray(hi, float)
    nx = int(round((hi[0] - lo[0]) / h / 2)) * 2 + 1  # odd: keeps x = 0 a grid plane
    n = np.array([nx, int((hi[1] - lo[1]) / h) + 2, int((hi[2] - lo[2]) / h) + 2])
    if abs(lo[0] + hi[0]) < 1e-9:
        lo[0] = -(nx - 1) / 2 * h
    g = np.stack(np.meshgrid(*[np.arange(k) for k in n], indexing='ij'), -1).reshape(-1, 3)
    v = np.concatenate([f(lo + g[i : i + 400000] * h) for i in range(0, len(g), 400000)]).reshape(n)
    acc = np.zeros(tuple(n - 1) + (3,))
    cnt = np.zeros(n - 1)
    corners = [(i, j, k) for i in (0, 1) for j in (0, 1) for k in (0, 1)]
    at = lambda c: v[c[0] : n[0] - 1 + c[0], c[1] : n[1] - 1 + c[1], c[2] : n[2] - 1 + c[2]]
    for a in corners:
        for ax in range(3):
            if a[ax]:
                continue
            b = list(a)
            b[ax] = 1
            va, vb = at(a), at(b)
            x = (va < 0) != (vb < 0)
            t = np.where(x, va / np.where(x, va - vb, 1), 0)
            for m in range(3):
                acc[..., m] += np.where(x, a[m] + (t if m == ax else 0), 0)
            cnt += x
    cell = cnt > 0
    index = -np.ones(cell.shape, int)
    index[cell] = np.arange(cell.sum())
    pts = lo + (np.argwhere(cell) + acc[cell] / cnt[cell][:, None]) * h
    quads = []
    for ax in range(3):
        u, w = (ax + 1) % 3, (ax + 2) % 3
        s0 = [slice(1, -1)] * 3
        s0[ax] = slice(0, -1)
        s1 = list(s0)
        s1[ax] = slice(1, None)
        a, b = v[tuple(s0)] < 0, v[tuple(s1)] < 0
        for sign, flip in ((a & ~b, False), (~a & b, True)):
            e = np.argwhere(sign)
            e[:, u] += 1
            e[:, w] += 1
            if not len(e):
                continue

            def cellat(du, dw):
                c = e.copy()
                c[:, u] -= du
                c[:, w] -= dw
                return index[c[:, 0], c[:, 1], c[:, 2]]

            q = np.stack([cellat(1, 1), cellat(0, 1), cellat(0, 0), cellat(1, 0)], 1)
            quads.append(q[:, ::-1] if flip else q)
    return pts, np.concatenate(quads)
