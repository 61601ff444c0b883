"""What happens to a render afterwards: grain, tones, shadows, grounds. Plain arrays (height, width, channels), top row first."""

import math
import numpy as np


def trim_shadow(cut=0.10, strength=0.85, border=0.13, tint='#1b1440'):
    """Post step for small sprites: keeps the near shadow, drops the faint wide one, fades it before the picture's edge."""
    t = np.array([int(tint[i : i + 2], 16) / 255 for i in (1, 3, 5)], np.float32)

    def f(a):
        h, w = a.shape[:2]
        y, x = np.mgrid[0:h, 0:w] + 0.5
        e = np.clip(np.minimum(np.minimum(x, w - x) / w, np.minimum(y, h - y) / h) / border, 0, 1)
        al = a[..., 3]
        p = a[..., :3] * al[..., None]  # split each edge pixel into subject and shadow
        q = np.pad(p, ((1, 1), (1, 1), (0, 0)))
        n = np.stack([q[i : i + h, j : j + w] for i in range(3) for j in range(3)])
        v = n.max(-1)
        O = np.take_along_axis(n, v.argmax(0)[None, ..., None], 0)[0]
        cov = np.clip(p.max(-1) / np.maximum(O.max(-1), 0.02), 0, 1)
        cov = np.where(al > 0.995, 1, np.minimum(cov, al))
        s = np.clip((al - cov) / np.maximum(1 - cov, 1e-3), 0, 1)
        s = np.clip((s - cut) / (1 - cut), 0, 1) * strength * e * e * (3 - 2 * e)
        k = s * (1 - cov)
        out = cov + k
        col = np.where((cov > 0.995)[..., None], a[..., :3], O)
        return np.concatenate(
            [(col * cov[..., None] + t * k[..., None]) / np.maximum(out, 1e-4)[..., None], out[..., None]], 2
        )

    return f


def blur(a, r):
    """Soft blur of (h, w, c) by three box passes."""
    k = max(1, int(r))
    for _ in range(3):
        for ax in (0, 1):
            p = np.pad(a, [(k + 1, k) if i == ax else (0, 0) for i in range(a.ndim)], mode='edge')
            c = np.cumsum(p, ax, dtype=np.float64)
            n = a.shape[ax]
            a = ((np.take(c, range(2 * k + 1, 2 * k + 1 + n), ax) - np.take(c, range(0, n), ax)) / (2 * k + 1)).astype(
                np.float32
            )
    return a


def stage(low, high, star=0.10, glow=0.35, bloom=0.0, center=(0.5, 0.47)):
    """Post step for covers: opaque two-colour ground with a light spot and a large pale eight-pointed star behind the subject."""
    lo, hi = (np.array([int(c.lstrip('#')[i : i + 2], 16) / 255 for i in (0, 2, 4)], np.float32) for c in (low, high))

    def f(a):
        h, w = a.shape[:2]
        y, x = np.mgrid[0:h, 0:w].astype(np.float32)
        u, v = x / w - center[0], y / h - center[1]
        r = np.hypot(u, v)
        g = np.clip(r / 0.72, 0, 1)
        g = (g * g * (3 - 2 * g))[..., None]
        bg = hi * (1 - g) + lo * g

        def sq(t, s):
            c, d = math.cos(t), math.sin(t)
            return np.maximum(np.abs(u * c - v * d), np.abs(u * d + v * c)) - s

        for s, k in ((0.335, star), (0.27, star * 0.8)):
            m = np.clip(0.5 - np.minimum(sq(0, s), sq(math.pi / 4, s)) * w, 0, 1)[..., None]
            bg = bg + (1 - bg) * m * k
        bg = bg + (1 - bg) * (glow * np.exp(-((r / 0.22) ** 2)))[..., None]
        al = a[..., 3:]
        out = a[..., :3] * al + bg * (1 - al)
        if bloom:
            hot = np.clip((a[..., :3].max(2, keepdims=True) - 0.93) / 0.07, 0, 1) * a[..., :3] * al
            out = 1 - (1 - np.clip(out, 0, 1)) * (1 - np.clip(bloom * (blur(hot, w / 60) + blur(hot, w / 18)), 0, 1))
        return np.concatenate([out, np.ones_like(al)], 2)

    return f


def denoise(img, nor, alb, sigma=0.022, rad=5):
    """Non-local means, guided by normals and surface colours: removes render grain, keeps edges and highlights."""
    g = np.sqrt(np.clip(img, 0, 4))
    acc = np.zeros_like(img)
    wt = np.zeros(img.shape[:2], np.float32)
    H, W = wt.shape
    p = rad + 1
    pad = lambda a: np.pad(a, ((p, p), (p, p), (0, 0)), mode='edge')
    G, I, N, A = pad(g), pad(img), pad(nor[..., :3]), pad(alb[..., :3])
    for dy in range(-rad, rad + 1):
        for dx in range(-rad, rad + 1):
            if dx * dx + dy * dy > rad * rad + 1:
                continue
            y, x = p + dy, p + dx
            d = ((G[y - 1 : y + H + 1, x - 1 : x + W + 1] - G[p - 1 : p + H + 1, p - 1 : p + W + 1]) ** 2).mean(2)
            d = d[:-2] + d[1:-1] + d[2:]
            d = (d[:, :-2] + d[:, 1:-1] + d[:, 2:]) / 9
            f = ((N[y : y + H, x : x + W] - nor[..., :3]) ** 2).sum(2) / 0.02 + (
                (A[y : y + H, x : x + W] - alb[..., :3]) ** 2
            ).sum(2) / 0.004
            w = np.exp(-np.maximum(d - 2 * sigma**2, 0) / (sigma**2 * 0.8) - f)
            acc += I[y : y + H, x : x + W] * w[..., None]
            wt += w
    return acc / wt[..., None]


def tone(c, exposure=1.0, sat=1.06):
    """Scene light -> screen values. A soft shoulder on the brightest channel keeps hues pure."""
    c = np.maximum(c, 0) * exposure
    y = c @ np.array([0.21, 0.72, 0.07], np.float32)
    c = np.maximum(y[..., None] + (c - y[..., None]) * sat, 0)
    m = np.maximum(c.max(-1), 1e-6)
    k = 0.62
    s = np.where(m > k, k + (1 - k) * (1 - np.exp(-(m - k) / (1 - k))), m)
    c = c * (s / m)[..., None]
    over = np.clip((m - 1) / 3, 0, 1)[..., None] * 0.6  # strong lights may go white
    c = c + (s[..., None] - c) * over
    return np.where(c <= 0.0031308, c * 12.92, 1.055 * np.power(np.maximum(c, 1e-8), 1 / 2.4) - 0.055)
