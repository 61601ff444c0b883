"""Paints textures by position: each texel knows its point on the body, so seams are invisible."""

import numpy as np
from character.hats import HATS
from character.rig import ARM, HEAD, HEADAT, HEADSIZE, LIDS, WRIST
from character.shells import HALF, SHUT, turned, unrolled
from studio.patterns import smooth_step
from studio.solids import ellipsoid, melt, vec


def rgb(h):
    h = h.lstrip('#')
    return np.array([int(h[i : i + 2], 16) / 255 for i in (0, 2, 4)])


def blend(c, other, m):
    return c + (np.asarray(other) - c) * np.clip(m, 0, 1)[:, None]


def edge(d, w=0.0012):
    return np.clip(0.5 - d / w / 2, 0, 1)  # 1 inside, soft over w


def star8(x, y, r, inner=0.66, w=0.0014):
    """Eight-pointed star, r to the tips."""
    a = np.abs((np.arctan2(y, x) + np.pi / 8) % (np.pi / 4) - np.pi / 8)
    l = np.hypot(x, y)
    u, v = l * np.cos(a), l * np.sin(a)
    ix, iy = r * inner * np.cos(np.pi / 8), r * inner * np.sin(np.pi / 8)
    n = vec(iy, r - ix) / np.hypot(iy, r - ix)
    return edge((u - r) * n[0] + v * n[1], w)


def raster(uv, tris, n):
    """Rasterises the triangles: for each texel the index of its triangle or -1 (n*n), and barycentric coordinates (n*n,
    3)."""
    own = -np.ones((n, n), int)
    bar = np.zeros((n, n, 3))
    a = uv * n - 0.5
    for k, (i, j, l) in enumerate(tris):
        p, q, r = a[i], a[j], a[l]
        lo = np.maximum(np.floor(np.minimum(np.minimum(p, q), r)).astype(int), 0)
        hi = np.minimum(np.ceil(np.maximum(np.maximum(p, q), r)).astype(int) + 1, n)
        d = (q[0] - p[0]) * (r[1] - p[1]) - (r[0] - p[0]) * (q[1] - p[1])
        if abs(d) < 1e-12 or (hi <= lo).any():
            continue
        x = np.arange(lo[0], hi[0])[None]
        y = np.arange(lo[1], hi[1])[:, None]
        b = ((x - p[0]) * (r[1] - p[1]) - (r[0] - p[0]) * (y - p[1])) / d
        c = ((q[0] - p[0]) * (y - p[1]) - (x - p[0]) * (q[1] - p[1])) / d
        t = np.stack([1 - b - c, b, c], -1)
        e = 0.75 / max(np.sqrt(abs(d)), 1)
        m = t.min(-1) > -e
        s = own[lo[1] : hi[1], lo[0] : hi[0]]
        m &= (s < 0) | (t.min(-1) > 0)
        s[m] = k
        bar[lo[1] : hi[1], lo[0] : hi[0]][m] = t[m]
    return own, bar


def spread(img, have, steps):
    """Extends the painted areas into the gaps, so that smaller mip levels have no dark edges."""
    img = img.copy()
    have = have.copy()
    for _ in range(steps):
        acc = np.zeros_like(img)
        cnt = np.zeros(have.shape)
        for dy, dx in ((0, 1), (0, -1), (1, 0), (-1, 0)):
            m = np.roll(have, (dy, dx), (0, 1))
            acc += np.roll(img, (dy, dx), (0, 1)) * m[..., None]
            cnt += m
        new = ~have & (cnt > 0)
        img[new] = acc[new] / cnt[new][:, None]
        have |= new
    img[~have] = img[have].mean(0)
    return img


def shade(solid, p, n, reach=0.11):
    """Ambient occlusion from the distance field: 1 open, 0 closed."""
    o = 0
    s = 0
    for i, t in enumerate((0.06, 0.18, 0.4, 0.7, 1.0)):
        h = reach * t
        w = 0.62**i
        o = o + w * np.clip((h - solid(p + n * h)) / h, 0, 1)
        s += w
    return 1 - o / s


COLOURS = dict(
    skin='#f0b388',
    hair='#43291d',
    iris='#6b3d1e',
    top='#2272b4',
    trim='#22b9cf',
    accent='#f5b820',
    cords='#fff3df',
    legs='#dba677',
    shoes='#f2604a',
    sole='#fff6ea',
    over='#b8322f',
    hat='#c9a070',
)


# --- shirt patterns: `a` runs along the arm and ends at 0 on the wrist, `body` is 1 on the trunk
def starred(s, c, p, a, body):
    return s.stars(c, p, 0.722, 0.034, 14, body, 0.2)


def striped(s, c, p, a, body):
    across = np.where(body > 0, np.abs(p[:, 0]) * 1.2, a)
    return blend(c, s.c['trim'], edge(np.abs(((across / 0.034) % 1) - 0.5) * 0.034 - 0.0050))


def sailor_stripes(s, c, p, a, body):
    along = np.where(body > 0, p[:, 1], a)
    return blend(c, s.c['trim'], edge(np.abs(((along / 0.056) % 1) - 0.5) * 0.056 - 0.0125))


def reflecting(s, c, p, a, body):
    """Bright bands around trunk and sleeves, each with a silver line."""
    at = np.where(body > 0, np.minimum(np.abs(p[:, 1] - 0.80), np.abs(p[:, 1] - 0.945)), np.abs(a + 0.11))
    return blend(blend(c, s.c['accent'], edge(at - 0.023)), s.c['cords'], edge(at - 0.008))


def buttoned(s, c, p, a, body):
    """Two rows of buttons beside a seam."""
    front = (p[:, 2] > 0.02) * body
    row = np.hypot(np.abs(p[:, 0]) - 0.048, ((p[:, 1] - 0.75) / 0.072 % 1 - 0.5) * 0.072) - 0.0115
    c = blend(c, c * 0.80, edge(np.abs(p[:, 0] - 0.082) - 0.0022) * front)
    return blend(c, s.c['trim'], edge(np.where(p[:, 1] < 1.05, row, 1)) * front)


def pocketed(s, c, p, a, body):
    """Two chest pockets and a belt."""
    front = (p[:, 2] > 0.02) * body
    x, y = np.abs(np.abs(p[:, 0]) - 0.078) - 0.036, np.abs(p[:, 1] - 0.945) - 0.036
    pocket = np.maximum(x, y)
    c = blend(c, c * 0.72, edge(np.abs(pocket) - 0.0028) * front)
    c = blend(c, c * 0.72, edge(np.maximum(np.abs(p[:, 1] - 0.958) - 0.0024, x)) * front)
    c = blend(c, s.c['trim'], edge(np.abs(p[:, 1] - 0.745) - 0.024) * body)
    buckle = np.maximum(np.abs(p[:, 0]) - 0.036, np.abs(p[:, 1] - 0.745) - 0.031)
    return blend(c, s.c['accent'], edge(np.abs(buckle + 0.008) - 0.007) * front)


def suited(s, c, p, a, body):
    """Space suit: a control panel on the chest, rings on the sleeves."""
    front = (p[:, 2] > 0.02) * body
    c = blend(c, s.c['trim'], edge(np.abs(a + 0.15) - 0.016) * (1 - body))
    c = blend(c, s.c['trim'], edge(np.abs(p[:, 1] - 0.735) - 0.020) * body)
    panel = np.maximum(np.abs(p[:, 0]) - 0.078, np.abs(p[:, 1] - 0.925) - 0.048)
    c = blend(c, s.c['over'], edge(panel) * front)
    for x, colour in ((-0.045, '#ff5a52'), (0.0, '#ffc62e'), (0.045, '#3fe0d0')):
        c = blend(c, rgb(colour), edge(np.hypot(p[:, 0] - x, p[:, 1] - 0.940) - 0.0145) * front)
    return blend(c, s.c['cords'], edge(np.maximum(np.abs(p[:, 0]) - 0.055, np.abs(p[:, 1] - 0.900) - 0.005)) * front)


def mailed(s, c, p, a, body):
    """Chain mail: rows of small rings."""
    along = np.where(body > 0, p[:, 1], a)
    around = np.where(body > 0, np.arctan2(p[:, 0], p[:, 2]) * 0.17, (p[:, 2] + 0.3 * p[:, 1]))
    row = np.floor(along / 0.024)
    ring = np.hypot(((around / 0.028 + 0.5 * (row % 2)) % 1 - 0.5) * 0.028, (along / 0.024 % 1 - 0.5) * 0.024)
    return blend(c, c * 0.62, edge(ring - 0.0055, 0.003))


def unpatterned(s, c, p, a, body):
    return c


PATTERNS = dict(
    plain=unpatterned,
    stars=starred,
    stripes=striped,
    sailor=sailor_stripes,
    bands=reflecting,
    buttons=buttoned,
    pockets=pocketed,
    suit=suited,
    mail=mailed,
)


class Paint:
    """Colours of one figure. Each part has a method: (points, normals) -> colours 0..1."""

    def __init__(s, fig, eye=(), pattern='stars', **colours):
        s.f = fig
        s.pattern = pattern
        s.c = {k: rgb(v) for k, v in {**COLOURS, **colours}.items()}
        s.eye = {**s.eye, **dict(eye)}

    def cover(s, part, p):
        """Opaque except for the gaps between bandages and around a wrapped face's eyes."""
        if s.f.o['hat'] != 'wraps':
            return np.ones(len(p))
        h = s.in_head(p)
        if part == 'eyes':
            return edge(s.eye_rim(h))
        if part in ('brows', 'lids', 'mouths'):
            return np.ones(len(p))
        q = np.abs(p) * vec(1, 0, 0) + p * vec(0, 1, 1)
        arm = (s.f.torso(p) >= s.f.arm(p) + 0.03) & (p[:, 1] > 0.55) & (p[:, 1] < 1.2)
        along = np.where(arm, (q - WRIST) @ ARM, p[:, 1] + 0.10 * p[:, 2])
        round_ = np.arctan2(p[:, 0], p[:, 2])
        turn = along / 0.062 + 0.22 * np.sin(round_ + along * 9) + 0.5 * np.sin(along * 31)
        gap = 0.10 + 0.16 * np.clip(np.sin(along * 23 + round_ * 2), 0, 1)
        strips = edge((gap - (0.5 - np.abs(turn % 1 - 0.5))) * 0.05, 0.002)
        face = ellipsoid(h, (0, 1.448, 0.20), (0.155, 0.058, 0.12))
        return strips * (1 - edge(face)) if part == 'head' else strips

    def flat(s, name, p):
        return np.tile(s.c[name], (len(p), 1))

    def in_head(s, p):
        return (p - HEADAT) / HEADSIZE + HEAD

    def head(s, p, n):
        h = s.in_head(p)
        q = np.abs(h) * vec(1, 0, 0) + h * vec(0, 1, 1)
        c = s.flat('skin', p)
        x, y = h[:, 0], h[:, 1]
        front = smooth_step(0.02, 0.08, h[:, 2])
        warm = c * vec(1.0, 0.70, 0.62)
        c = blend(
            c, warm, 0.55 * np.exp(-(((q[:, 0] - 0.122) / 0.036) ** 2) - ((y - 1.386) / 0.026) ** 2) * front
        )  # cheeks
        c = blend(
            c, warm, 0.40 * np.exp(-((x / 0.030) ** 2) - ((y - 1.404) / 0.024) ** 2) * smooth_step(0.17, 0.20, h[:, 2])
        )  # nose
        c = blend(c, warm, 0.45 * np.exp(-(((q[:, 0] - 0.225) / 0.02) ** 2) - ((y - 1.43) / 0.03) ** 2))  # ears
        return c

    def mouths(s, p, n):
        """The mouths are cut out along the lips, so only their inside is painted."""
        which, front = unrolled(s.in_head(p))
        x, y = front[:, 0], front[:, 1] - s.f.smile['y']
        dark, lip = rgb('#7a1f26'), s.c['skin'] * vec(0.50, 0.28, 0.27)
        tongue, teeth = rgb('#f0736b'), rgb('#fffaf2')
        line = np.tile(lip, (len(p), 1))
        smile, gasp = np.tile(dark, (len(p), 1)), np.tile(dark * 0.75, (len(p), 1))
        w, opened, curve = (s.f.smile[key] for key in ('w', 'open', 'curve'))
        if opened > 0.01:
            top = curve * (x / w) ** 2
            smile = blend(smile, tongue, edge(np.hypot(x / 1.3, y + 0.046) - 0.022))
            smile = blend(smile, teeth, edge(top - 0.0155 - y) * edge(np.abs(x) - w * 0.9))
        else:
            smile = line
        gasp = blend(gasp, tongue, edge(np.hypot(x / 1.2, y + 0.046) - 0.019))
        bars = np.minimum(np.abs(y + 0.007) - 0.0013, np.abs((x / 0.019 + 0.5) % 1 - 0.5) * 0.019 - 0.0011)
        rim = np.maximum(np.abs(x) - 0.042, np.abs(y + 0.007) - 0.0140)
        grit = blend(blend(line, teeth, edge(rim)), dark, edge(np.maximum(bars, rim)) * 0.7)
        return np.choose(which[:, None], [smile, line, gasp, grit])

    def lids(s, p, n):
        """Eyelids: slightly darker skin, with lashes along the edge."""
        c = s.head(p, n) * vec(0.95, 0.86, 0.84)
        h = turned(s.in_head(p), LIDS, SHUT)
        high = HALF[1] * np.sqrt(np.maximum(1 - ((np.abs(h[:, 0]) - s.f.eye[0]) / HALF[0]) ** 2, 0))
        rim = h[:, 1] - LIDS[1] + high
        return blend(c, rgb('#22130e'), edge(rim - 0.0065 - s.eye['lash'] * 0.5))

    eye = dict(
        w=0.0365, h=0.0455, lid=0.040, slant=0.0, lash=0.0055
    )  # half width, half height, where the upper lid cuts, its slant, thickness of the lash line

    def eye_rim(s, h):
        """Distance to the edge of the nearer eye."""
        q = np.abs(h) * vec(1, 0, 0) + h * vec(0, 1, 1)
        e = (q - s.f.eye) @ s.f.eyeframe.T
        return (np.hypot(e[:, 0] / s.eye['w'], e[:, 1] / s.eye['h']) - 1) * s.eye['w'] - s.eye['lash']

    def eyes(s, p, n):
        h = s.in_head(p)
        m = np.sign(h[:, 0])
        q = h * np.stack([m, m * m, m * m], 1)
        e = (q - s.f.eye) @ s.f.eyeframe.T
        x, y = e[:, 0], e[:, 1]
        E = s.eye
        i = s.c['iris']
        skin = s.head(p, n)  # the eye's dome carries on the colour of the face
        k = np.hypot(x / E['w'], y / E['h'])
        oval = (k - 1) * E['w']
        lid = y - E['lid'] - E['slant'] * x - 0.10 * E['w'] * (1 - (x / E['w']) ** 2)
        d = -melt(-oval, -lid, 0.024)
        c = np.tile(rgb('#fffdfa'), (len(p), 1))
        u, v = x + 0.004, y + 0.003
        r = np.hypot(u, v * 0.92)
        c = blend(c, i * 0.42, edge(r - 0.0270))
        c = blend(c, i, edge(r - 0.0245, 0.003))
        c = blend(c, i * 1.8 + 0.05, edge(r - 0.0245, 0.004) * smooth_step(0.006, -0.024, v))
        c = blend(c, rgb('#130a08'), edge(r - 0.0140, 0.002))
        c = blend(c, c * vec(0.74, 0.74, 0.84), smooth_step(-0.020, 0.002, d) * smooth_step(0.0, 0.02, y))
        g = u * m
        c = blend(c, [1, 1, 1], edge(np.hypot(g + 0.0095, v - 0.0120) - 0.0080))
        c = blend(c, [1, 1, 1], 0.7 * edge(np.hypot(g - 0.0100, v + 0.0115) - 0.0038))
        skin = blend(
            skin, s.c['skin'] * vec(0.70, 0.48, 0.42), edge(d - 0.0016, 0.003) * 0.7
        )  # soft rim below, dark lashes above
        wing = np.maximum(d - E['lash'] * smooth_step(-0.002, 0.030, y), -y)
        skin = blend(skin, rgb('#22130e'), edge(wing))
        c = blend(skin, c, edge(d))
        if not s.f.o['patch']:
            return c
        cloth = np.hypot(x / 0.050, y / 0.052) - 1  # a black patch over his right eye
        return blend(c, rgb('#221c33'), edge(cloth * 0.05) * (h[:, 0] < 0))

    def hair(s, p, n):
        return blend(s.flat('hair', p), s.c['hair'] * 1.5 + 0.02, smooth_step(0.1, 1, n[:, 1]) * 0.5)

    def brows(s, p, n):
        return s.flat('hair', p) * 0.85

    def hands(s, p, n):
        q = np.abs(p) * vec(1, 0, 0) + p * vec(0, 1, 1)
        a = (q - WRIST) @ ARM
        if s.f.o['gloves']:
            return blend(s.flat('over', p), s.c['cords'], edge(np.abs(a - 0.012) - 0.010))
        return blend(s.flat('skin', p), s.c['skin'] * vec(1, 0.76, 0.69), 0.45 * smooth_step(0.11, 0.21, a))

    def stars(s, c, p, y0, h, count, mask, r=0.17):
        """Band of eight-pointed stars around the body."""
        th = np.arctan2(p[:, 0], p[:, 2]) * r
        y = p[:, 1] - y0
        cell = 2 * np.pi * r / count
        u = ((th / cell + 1000.5) % 1 - 0.5) * cell
        c = blend(c, s.c['trim'], edge(np.abs(y) - h) * mask)
        c = blend(c, s.c['cords'], edge(np.abs(np.abs(y) - h) - 0.0040) * mask)
        return blend(c, s.c['accent'], star8(u, y, h * 0.80) * mask)

    def top(s, p, n):
        return s.cloth(p, 1.0)

    def sleeves(s, p, n):
        return s.cloth(p, 0.0)

    def cloth(s, p, body):
        q = np.abs(p) * vec(1, 0, 0) + p * vec(0, 1, 1)
        a = (q - WRIST) @ ARM
        return getattr(s, 'top_' + s.f.o['top'])(s.flat('top', p), p, a, np.full(len(p), body))

    def top_hoodie(s, c, p, a, body):
        c = blend(c, s.c['trim'], edge(p[:, 1] - 0.718) * body)
        c = blend(c, s.c['trim'], edge(-0.043 - a) * (1 - body))
        return s.stars(c, p, 0.885, 0.036, 12, body)  # hem, cuffs, band

    def top_shirt(s, c, p, a, body):
        c = PATTERNS[s.pattern](s, c, p, a, body)
        cuffs = edge(-0.049 - a) * (1 - body) + edge(s.f.collar(p) - 0.004) * body
        return blend(c, s.c['cords'], cuffs)

    def over(s, p, n):
        return getattr(s, s.f.o['over'])(p)

    def apron(s, p):
        c = s.flat('over', p)
        c = blend(c, s.c['accent'], edge(p[:, 1] - 0.640))
        return blend(c, s.c['accent'], star8(p[:, 0], p[:, 1] - 0.965, 0.062))

    def tabard(s, p):
        """Red and blue halves, a golden hem and star."""
        c = blend(s.flat('over', p), s.c['cords'], edge(p[:, 0]))
        border = np.minimum(p[:, 1] - 0.630, 0.150 * s.f.o['wide'] - 0.018 - np.abs(p[:, 0]))
        c = blend(c, s.c['accent'], edge(border))
        return blend(c, s.c['accent'], star8(p[:, 0], p[:, 1] - 0.925, 0.078))

    def waistcoat(s, p):
        c = s.flat('over', p)
        x = np.abs(p[:, 0])
        lap = 0.020 + 0.085 * smooth_step(0.90, 1.10, p[:, 1]) + 0.05 * smooth_step(0.73, 0.66, p[:, 1])
        c = blend(c, s.c['accent'], edge(x - lap - 0.016) * (p[:, 2] > 0))
        return blend(
            c,
            s.c['accent'],
            np.maximum.reduce([edge(np.hypot(x - lap - 0.034, p[:, 1] - y) - 0.0095) for y in (0.76, 0.83, 0.90)])
            * (p[:, 2] > 0),
        )

    def hat(s, p, n):
        return HATS[s.f.o['hat']].colour(s, s.in_head(p))

    def rim(s, p, n):
        return s.flat('accent', p)

    def beard(s, p, n):
        return s.flat('hair', p)

    def cords(s, p, n):
        return blend(s.flat('cords', p), s.c['accent'], edge(p[:, 1] - s.f.cord[-1][1] - 0.008))

    def legs(s, p, n):
        return blend(s.flat('legs', p), s.c['legs'] * 0.86, edge(p[:, 1] - 0.183) * edge(0.10 - p[:, 1]))

    def shoes(s, p, n):
        q = np.abs(p) * vec(1, 0, 0) + p * vec(0, 1, 1)
        return blend(
            s.flat('shoes', p), s.c['sole'], edge(ellipsoid(q, (0.112, 0.05, 0.185), (0.078, 0.075, 0.062)))
        )  # toe cap

    def soles(s, p, n):
        return blend(s.flat('sole', p), s.c['shoes'], edge(np.abs(p[:, 1] - 0.026) - 0.0035))
