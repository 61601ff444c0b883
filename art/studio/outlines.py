"""Flat outlines: closed lists of (x, y) points, their distance and their rounding."""

import math
import numpy as np

F = np.float32
BIG = 1e6


def poly2(x, y, pts):
    """Signed distance to a closed polygon."""
    pts = np.array(pts, F)
    d = np.full(x.shape, BIG, F)
    s = np.ones(x.shape, F)
    n = len(pts)
    for i in range(n):
        a = pts[i]
        b = pts[i - 1]
        ex, ey = b - a
        wx = x - a[0]
        wy = y - a[1]
        l = ex * ex + ey * ey
        if l < 1e-12:
            continue
        t = np.clip((wx * ex + wy * ey) / l, 0, 1)
        d = np.minimum(d, (wx - ex * t) ** 2 + (wy - ey * t) ** 2)
        c1 = y >= a[1]
        c2 = y < b[1]
        c3 = ex * wy > ey * wx
        s = np.where((c1 & c2 & c3) | (~c1 & ~c2 & ~c3), -s, s)
    return s * np.sqrt(d)


def fillet(pts, e, n=9):
    """Round every corner of a closed polygon; e is one radius or one per corner."""
    out = []
    m = len(pts)
    es = e if hasattr(e, '__len__') else [e] * m
    for i in range(m):
        v = np.array(pts[i], float)
        a = np.array(pts[i - 1], float) - v
        b = np.array(pts[(i + 1) % m], float) - v
        la, lb = np.linalg.norm(a), np.linalg.norm(b)
        if la < 1e-6 or lb < 1e-6:
            continue
        if es[i] <= 0 or abs(a[0] * b[1] - a[1] * b[0]) < 1e-4 * la * lb:
            out.append(tuple(v))
            continue
        p = v + a * min(es[i] / la, 0.5)
        q = v + b * min(es[i] / lb, 0.5)
        for t in np.linspace(0, 1, n):
            out.append(tuple(p * (1 - t) ** 2 + 2 * v * t * (1 - t) + q * t * t))
    return out


def mirrored(profile, e):
    """(radius, z) outline from the bottom axis point to the top one -> closed rounded polygon."""
    es = list(e) if hasattr(e, '__len__') else [e] * len(profile)
    pr = list(profile)
    pl = [(-r, z) for r, z in reversed(pr)]
    el = list(reversed(es))
    if pr[0][0] < 1e-6:
        pl = pl[:-1]
        el = el[:-1]
    if pr[-1][0] < 1e-6:
        pl = pl[1:]
        el = el[1:]
    return fillet(pr + pl, es + el)


def star(n, R, r, phase=90):
    """Outline of a star with n points. Eight-pointed Persian star: star(8, 1, .765)."""
    return [
        (
            (R if i % 2 == 0 else r) * math.cos(math.radians(phase + 180 * i / n)),
            (R if i % 2 == 0 else r) * math.sin(math.radians(phase + 180 * i / n)),
        )
        for i in range(2 * n)
    ]


def arch(w, h, point=0.55, n=9):
    """Pointed arch outline: w wide, h high, standing on y=0. point 0 = round, 1 = steep."""
    a = w / 2
    c = a * point
    R = a + c
    top = math.sqrt(R * R - c * c)
    s = max(h - top, 0)
    k = (h - s) / top
    pts = [(a, 0)]
    for i in range(n + 1):
        t = math.acos(c / R) * i / n
        pts.append((R * math.cos(t) - c, s + k * R * math.sin(t)))
    if s < 1e-6:
        pts = pts[1:]
    return pts + [(-x, y) for x, y in reversed(pts[:-1])]
