"""A person as distance functions. Every part is a shape function; clothes, hair and hats are selected by name."""

import numpy as np
from character.hats import HATS, space_rim
from character.rig import ANKLE, ARM, HEAD, HEADAT, HEADSIZE, HIP, KNEE, SHOULDER, WRIST
from character.shells import lid_normals, lids, mouths, sleeves
from studio.patterns import smooth_step
from studio.solids import box, capsule, carve, common, ellipsoid, length, melt, normals, settle, sleeve, tube, unit, vec

F, B = vec(0, 0, 1), np.cross(vec(0, 0, 1), ARM)  # hand frame: ARM to the fingers, F to the thumb, B out of the back
EYEPATCH = vec(0.062, 0.072, 0.034)


def side(p):
    return np.abs(p) * vec(1, 0, 0) + p * vec(0, 1, 1)


def hand_at(a, f, b):
    return WRIST + ARM * a + F * f + B * b


def smooth(pts, r, n=3):
    """Adds points along a strand, on a smooth curve."""
    v = np.c_[np.array(pts), np.array(r)]
    e = np.r_[v[:1] * 2 - v[1:2], v, v[-1:] * 2 - v[-2:-1]]
    out = []
    for i in range(len(v) - 1):
        a, b, c, d = e[i : i + 4]
        for t in np.arange(n) / n:
            out.append(
                0.5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t**3)
            )
    out = np.array(out + [v[-1]])
    return out[:, :3], np.maximum(out[:, 3], 0.004)


LOOK = dict(
    wide=1.0,
    belly=0.0,
    headw=1.0,
    jaw=0.0,
    nose=1.0,
    brow=1.0,
    browlift=0.0,
    hair='quiff',
    hat=None,
    beard=None,
    top='hoodie',
    over=None,
    gloves=False,
    patch=False,
    smile={},
)

SMILE = dict(w=0.052, y=1.362, open=0.036, curve=0.010)
"""Half width, height, how far it opens (0 = a line), how much it curls."""

HAIR = {  # strands: (azimuth, elevation, lift) points and their radii; 0 = front, 90 = left
    'quiff': [
        (
            [(-40, 66, 0.010), (-22, 53, 0.032), (10, 47, 0.040), (42, 45, 0.032), (66, 40, 0.006)],
            [0.030, 0.056, 0.060, 0.046, 0.012],
        ),
        ([(-60, 76, 0.015), (5, 68, 0.045), (50, 60, 0.044), (84, 46, 0.004)], [0.036, 0.062, 0.060, 0.014]),
        ([(-100, 78, 0.010), (90, 84, 0.030), (98, 62, 0.032), (108, 42, 0.000)], [0.040, 0.060, 0.056, 0.014]),
        ([(-42, 64, 0.010), (-58, 50, 0.014), (-76, 33, -0.004)], [0.030, 0.044, 0.012]),
        ([(-80, 74, 0.010), (-98, 55, 0.014), (-108, 34, -0.004)], [0.036, 0.046, 0.012]),
        ([(-150, 78, 0.010), (-140, 55, 0.012), (-138, 30, -0.006)], [0.036, 0.050, 0.014]),
        ([(150, 80, 0.010), (142, 58, 0.016), (140, 30, -0.006)], [0.036, 0.052, 0.014]),
        ([(180, 82, 0.010), (180, 56, 0.012), (180, 26, -0.006)], [0.036, 0.052, 0.014]),
    ],
    'wave': [
        (
            [(-70, 70, 0.010), (-30, 66, 0.075), (10, 58, 0.135), (40, 44, 0.130), (58, 28, 0.070)],
            [0.040, 0.075, 0.070, 0.050, 0.016],
        ),
        ([(-100, 74, 0.015), (-20, 82, 0.070), (60, 62, 0.075), (84, 40, 0.030)], [0.040, 0.078, 0.066, 0.014]),
        ([(-130, 66, 0.010), (180, 80, 0.045), (110, 58, 0.055), (100, 30, 0.020)], [0.040, 0.074, 0.060, 0.014]),
        ([(-60, 62, 0.006), (-84, 44, 0.018), (-96, 22, 0.000)], [0.034, 0.046, 0.014]),
        ([(180, 70, 0.010), (176, 44, 0.026), (170, 14, 0.010)], [0.040, 0.066, 0.020]),
        ([(-150, 66, 0.010), (-142, 42, 0.022), (-136, 16, 0.006)], [0.036, 0.056, 0.016]),
        ([(140, 60, 0.010), (138, 38, 0.022), (136, 14, 0.006)], [0.036, 0.054, 0.016]),
    ],
    'short': [([(-60, 44, 0.002), (0, 52, 0.012), (60, 44, 0.002)], [0.02, 0.03, 0.02])],
    'tail': [
        ([(-30, 72, 0.006), (-44, 54, 0.022), (-62, 36, 0.018), (-78, 16, 0.004)], [0.034, 0.046, 0.040, 0.012]),
        (
            [(-30, 72, 0.006), (2, 56, 0.030), (36, 48, 0.030), (64, 32, 0.020), (80, 10, 0.004)],
            [0.034, 0.052, 0.052, 0.040, 0.012],
        ),
        ([(-30, 74, 0.010), (40, 72, 0.022), (88, 50, 0.018), (100, 26, 0.004)], [0.036, 0.052, 0.046, 0.014]),
        ([(-40, 76, 0.008), (-96, 58, 0.016), (-104, 30, 0.004)], [0.036, 0.046, 0.014]),
        ([(66, 26, 0.006), (74, 4, 0.020), (76, -20, 0.018)], [0.026, 0.034, 0.008]),
        ([(-64, 26, 0.006), (-73, 4, 0.020), (-75, -20, 0.018)], [0.026, 0.034, 0.008]),
        (
            [
                (180, 34, 0.030),
                (180, 30, 0.095),
                (180, 10, 0.125),
                (178, -14, 0.120),
                (172, -34, 0.090),
                (164, -46, 0.060),
            ],
            [0.050, 0.046, 0.078, 0.084, 0.062, 0.016],
        ),
    ],
}


class Figure:
    def __init__(s, **look):
        s.o = {**LOOK, **look}
        s.smile = {**SMILE, **s.o['smile']}
        s.place()
        s.parts = s.build()

    def place(s):
        """Points on a surface are computed, not typed."""
        e = settle(s.skull, vec(0.073, 1.446, 0.17)[None], 8, 0.05)
        n = unit(normals(s.skull, e)[0] * vec(1, 0.6, 1))
        x = unit(np.cross(vec(0, 1, 0), n))
        s.eyeframe = np.stack([x, np.cross(n, x), n])
        s.eye = e[0] - n * 0.0262
        up = s.o['browlift']
        s.browline = [
            settle(s.skull, vec(x, y + up, 0.17)[None], 8, 0.05)[0]
            for x, y in (
                (0.034, 1.515),
                (0.048, 1.524),
                (0.064, 1.530),
                (0.081, 1.531),
                (0.098, 1.527),
                (0.113, 1.518),
                (0.127, 1.504),
            )
        ]
        s.strands = [smooth([s.on(*c) for c in pts], r) for pts, r in HAIR.get(s.o['hair'], [])]

    # --- head: built in its own units around HEAD, then scaled and placed on the neck ---
    def inhead(s, fn):
        return lambda p: fn((p - HEADAT) / HEADSIZE + HEAD) * HEADSIZE

    def skull(s, p):
        w = s.o['headw']
        q = side(p)
        d = ellipsoid(p, (0, 1.49, -0.012), (0.206 * w, 0.200, 0.194))
        d = melt(d, ellipsoid(q, (0.060 * w, 1.390, 0.036), (0.130 * w, 0.112, 0.128)), 0.10)  # full cheeks
        return melt(d, ellipsoid(p, (0, 1.325, 0.055), (0.085 + 0.03 * s.o['jaw'], 0.060, 0.078)), 0.09)

    def on(s, az, el, lift=0.0):
        """A point above the skull: azimuth 0 = front, 90 = left; elevation 90 = top."""
        a, e = np.radians(az), np.radians(el)
        u = vec(np.sin(a) * np.cos(e), np.sin(e), np.cos(a) * np.cos(e))
        t = 0.1
        for _ in range(30):
            t -= s.skull((HEAD + u * t)[None])[0] * 0.9
        return HEAD + u * (t + lift)

    def face(s, p):
        q = side(p)
        n = s.o['nose']
        d = melt(s.skull(p), ellipsoid(p, (0, 1.412, 0.186), (0.029 * n, 0.026 * n, 0.032 * n)), 0.024)
        ear = ellipsoid(q, (0.208 * s.o['headw'], 1.43, -0.012), (0.030, 0.050, 0.040))
        return melt(
            d, carve(ear, ellipsoid(q, (0.238 * s.o['headw'], 1.432, 0.008), (0.016, 0.028, 0.020)), 0.014), 0.016
        )

    def eyes(s, p):
        return ellipsoid(side(p), s.eye, EYEPATCH, s.eyeframe)  # a shallow dome; the eye itself is painted on it

    def head(s, p):
        return melt(s.inhead(s.face)(p), capsule(p, (0, 1.07, -0.008), (0, 1.27, -0.005), 0.070, 0.070), 0.03)

    def brows(s, p):
        return tube(
            side(p), s.browline, s.o['brow'] * vec(0.0075, 0.0102, 0.0115, 0.0115, 0.0105, 0.008, 0.0045), 0.020
        )

    def hair(s, p):
        q = side(p)
        edge = (1.60 - p[:, 1]) - smooth_step(0.14, -0.01, p[:, 2]) * 0.15 - smooth_step(-0.02, -0.12, p[:, 2]) * 0.12
        d = common(
            s.skull(p) - 0.016,
            np.minimum(edge, ellipsoid(q, (0.203 * s.o['headw'], 1.485, 0.030), (0.05, 0.070, 0.030))),
            0.014,
        )
        l = None
        for pts, r in s.strands:
            e = tube(p, pts, r, 0.004)
            l = e if l is None else melt(l, e, 0.009)
        d = d if l is None else melt(d, l, 0.016)
        if not s.o['hat'] or not HATS[s.o['hat']].covers:
            return d
        brim = s.rim(p) + HATS[s.o['hat']].droop * np.maximum(length(p * vec(1, 0, 1)) - 0.2, 0)
        return common(d, brim + 0.014, 0.01)  # hair must not stick out of the hat

    def rim(s, p):
        return p[:, 1] - 1.585 - 0.16 * (p[:, 2] + 0.012)

    def moustache(s, p):
        q = side(p)
        if not hasattr(s, 'tache'):
            s.tache = [
                settle(s.skull, vec(x, y, 0.17)[None], 8, 0.05)[0] + vec(0, 0, z)
                for x, y, z in (
                    (0.010, 1.384, 0.010),
                    (0.036, 1.378, 0.010),
                    (0.066, 1.376, 0.006),
                    (0.092, 1.390, 0.002),
                )
            ]
        return tube(q, s.tache, [0.018, 0.020, 0.014, 0.006], 0.02)

    def full(s, p):
        """Beard along the jaw, with the moustache above the open mouth."""
        jaw = common(s.skull(p) - 0.030, p[:, 1] - 1.392 - 0.35 * np.abs(p[:, 0]), 0.03)
        jaw = common(jaw, 0.035 - p[:, 2], 0.03)
        tip = ellipsoid(p, (0, 1.262, 0.105), (0.085, 0.070, 0.062))
        return melt(
            carve(melt(jaw, tip, 0.04), ellipsoid(p, (0, 1.344, 0.20), (0.064, 0.034, 0.10)), 0.012),
            s.moustache(p),
            0.006,
        )

    # --- body ----------------------------------------------------------
    def torso(s, p):
        w, b = s.o['wide'], s.o['belly']
        d = ellipsoid(p, (0, 1.00, -0.002), (0.166 * w, 0.150, 0.122 * w))
        d = melt(
            d, ellipsoid(p, (0, 0.81, 0.004 + 0.042 * b), (0.164 * w + 0.03 * b, 0.160, 0.130 * w + 0.045 * b)), 0.13
        )
        return melt(d, ellipsoid(p, (0, 0.67, 0), (0.166 * w + 0.012 * b, 0.105, 0.130 * w + 0.015 * b)), 0.10)

    def arm(s, p):
        return capsule(side(p), SHOULDER - ARM * 0.03, WRIST, 0.060, 0.046)

    def leg(s, p, r=0.0):
        return tube(side(p), [HIP + vec(0, 0.02, 0), KNEE, ANKLE], [0.094 + r, 0.080 + r, 0.068 + r])

    def hands(s, p):
        q = (side(p) - WRIST) / 1.14 + WRIST
        fr = np.stack([ARM, F, B])
        d = melt(
            box(q, hand_at(0.080, -0.002, 0.004), (0.044, 0.055, 0.030), 0.029, fr),
            capsule(q, hand_at(0.02, 0, 0.003), hand_at(0.07, 0, 0.003), 0.036, 0.040),
            0.03,
        )
        for f, l, sp in ((0.037, 0.050, 0.004), (0.001, 0.060, 0), (-0.036, 0.044, -0.005)):
            k = hand_at(0.112, f, 0.004)
            m = hand_at(0.112 + l * 0.55, f + sp * 0.7, 0.001)
            t = hand_at(0.112 + l, f + sp, -0.014)
            d = melt(d, tube(q, [k, m, t], [0.022, 0.022, 0.020], 0.004), 0.010)
        d = melt(
            d,
            tube(
                q,
                [hand_at(0.026, 0.030, -0.004), hand_at(0.064, 0.066, -0.010), hand_at(0.100, 0.080, -0.016)],
                [0.027, 0.0245, 0.021],
                0.008,
            ),
            0.014,
        )
        return melt(d * 1.14, capsule(side(p), WRIST - ARM * 0.07, WRIST + ARM * 0.04, 0.040, 0.040), 0.03)

    def gloves(s, p):
        """Boxing gloves."""
        q = side(p)
        fist = melt(
            ellipsoid(q, hand_at(0.098, 0.004, 0.002), (0.088, 0.080, 0.072), np.stack([ARM, F, B])),
            capsule(q, hand_at(0.045, 0.060, -0.010), hand_at(0.110, 0.082, -0.014), 0.034, 0.034),
            0.012,
        )
        return melt(fist, sleeve(q, WRIST - ARM * 0.045, WRIST + ARM * 0.040, 0.078, 0.074, 0.018), 0.012)

    # --- clothes -------------------------------------------------------
    def skirt(s, p, lo, hi, r0, r1, e):
        """Flat-ended ring of cloth around the hips, wide enough for the trousers below."""
        w, b = s.o['wide'], s.o['belly']
        return sleeve(
            p - vec(0, 0, 0.02 * b), (0, lo, 0), (0, hi, 0), r0 * w + 0.04 * b, r1 * w + 0.04 * b, e, 0.74 + 0.10 * b
        )

    def trunk(s, p, low=0.676):
        """A top without its sleeves; its shoulders overlap with them."""
        d = melt(
            common(s.torso(p) - 0.018, low + 0.012 - p[:, 1], 0.02), s.skirt(p, low, 0.89, 0.203, 0.176, 0.02), 0.05
        )
        return melt(d, capsule(side(p), (0.04, 1.080, -0.005), SHOULDER, 0.080, 0.071), 0.05)

    def sleeves(s, p):
        """Sleeve: a ball in the shoulder, a cuff at the wrist."""
        q = side(p)
        d = common(capsule(q, SHOULDER, WRIST, 0.078, 0.069), (q - WRIST) @ ARM + 0.030, 0.02)
        if s.o['gloves']:
            return d
        if s.o['top'] == 'hoodie':
            return melt(d, sleeve(q, WRIST - ARM * 0.046, WRIST - ARM * 0.004, 0.063, 0.060, 0.015), 0.006)
        return melt(d, sleeve(q, WRIST - ARM * 0.052, WRIST - ARM * 0.008, 0.066, 0.064, 0.012), 0.004)

    def hoodie(s, p):
        d = melt(s.trunk(p), s.skirt(p, 0.662, 0.716, 0.209, 0.207, 0.022), 0.006)
        t = p - vec(0, 1.145, -0.012)
        t = t + np.outer(t[:, 2] * 0.30, vec(0, 1, 0))  # hood: a thick roll round the neck, deep at the back
        ring = np.sqrt((length(t * vec(1, 0, 1.05)) - 0.112) ** 2 + (t[:, 1] * 0.80) ** 2) - (
            0.041 + 0.012 * smooth_step(0.03, -0.10, t[:, 2])
        )
        return melt(d, melt(ring, ellipsoid(p, (0, 1.085, -0.125), (0.115, 0.085, 0.050)), 0.05), 0.012)

    def shirt(s, p):
        return melt(s.trunk(p), s.collar(p), 0.004)

    def collar(s, p):
        t = p - vec(0, 1.156, -0.006)
        t = t + np.outer(t[:, 2] * 0.06, vec(0, 1, 0))
        r = length(t * vec(1, 0, 1.05)) - 0.106 - 0.25 * np.maximum(-t[:, 1], 0)
        return common(np.abs(r) - 0.018, np.abs(t[:, 1]) - 0.032, 0.018)

    def waistcoat(s, p):
        q = side(p)
        d = melt(s.torso(p) - 0.034, s.skirt(p, 0.668, 0.86, 0.212, 0.190, 0.03), 0.10)
        open_ = 0.020 + 0.085 * smooth_step(0.90, 1.10, p[:, 1]) + 0.05 * smooth_step(0.73, 0.66, p[:, 1])
        d = common(d, np.where(p[:, 2] > 0, open_ - q[:, 0], -1), 0.014)
        d = common(d, p[:, 1] - 1.128, 0.02)
        return carve(d, sleeve(q, SHOULDER - ARM * 0.075, WRIST, 0.096, 0.110, 0.02), 0.016)

    def apron(s, p):
        """A cloth over chest and thighs, front only."""
        d = melt(s.torso(p) - 0.032, s.skirt(p, 0.600, 0.86, 0.226, 0.190, 0.02), 0.06)
        wide = 0.150 * s.o['wide'] - 0.035 * smooth_step(0.90, 1.00, p[:, 1])
        d = common(d, np.maximum(np.abs(p[:, 0]) - wide, 0.02 - p[:, 2]), 0.014)
        return common(d, p[:, 1] - 1.075, 0.014)

    def tabard(s, p):
        """A knight's surcoat: cloth as wide as the chest, from the collar to the thighs."""
        d = melt(s.torso(p) - 0.034, s.skirt(p, 0.600, 0.86, 0.228, 0.192, 0.02), 0.06)
        wide = 0.150 * s.o['wide'] + 0.03 * smooth_step(0.80, 0.62, p[:, 1])
        d = common(d, np.maximum(np.abs(p[:, 0]) - wide, 0.02 - p[:, 2]), 0.014)
        return common(d, p[:, 1] - 1.128, 0.014)

    def cords(s, p):
        if not hasattr(s, 'cord'):
            s.cord = [
                settle(s.hoodie, vec(0.040 + 0.004 * i, 1.070 - 0.060 * i, 0.16)[None], 12, 0.03)[0] + vec(0, 0, 0.003)
                for i in range(3)
            ]
        q = side(p)
        return melt(tube(q, s.cord, [0.0095] * 3), capsule(q, s.cord[-1], s.cord[-1] - vec(0, 0.022, 0), 0.0135), 0.004)

    def trousers(s, p):
        d = common(
            melt(s.leg(p, 0.014), common(s.torso(p) - 0.004, p[:, 1] - 0.71, 0.02), 0.05), 0.125 - p[:, 1], 0.016
        )
        return melt(
            d, sleeve(side(p), vec(0.107, 0.176, -0.006), vec(0.108, 0.128, -0.010), 0.088, 0.090, 0.014), 0.006
        )

    def shoes(s, p):
        c = 0.110
        g = 1.2
        q = (side(p) - vec(c, 0, 0)) / g + vec(c, 0, 0)
        d = melt(
            ellipsoid(q, (c, 0.070, 0.075), (0.066, 0.060, 0.088)),
            ellipsoid(q, (c, 0.085, -0.030), (0.060, 0.075, 0.066)),
            0.05,
        )
        d = melt(d, sleeve(q, (c - 0.003, 0.07, -0.018), (c - 0.003, 0.142, -0.016), 0.062, 0.060, 0.014), 0.02)
        return common(d, 0.02 - q[:, 1], 0.01) * g

    def soles(s, p):
        """A footprint extruded upwards: a separate part, so that its edge is clean."""
        q = side(p)
        a, b = vec(0.114, 0, 0.098), vec(0.108, 0, -0.046)
        f = q * vec(1, 0, 1) - b
        d = a - b
        t = np.clip(f @ d / (d @ d), 0, 1)
        x = length(f - t[:, None] * d) - (0.074 + 0.014 * smooth_step(0.1, 0.9, t)) + 0.016
        y = np.abs(p[:, 1] - 0.026) - 0.026 + 0.016
        return np.minimum(np.maximum(x, y), 0) + np.hypot(np.maximum(x, 0), np.maximum(y, 0)) - 0.016

    def build(s):
        """Each part: name, shape, grid step, triangles, box, square in the picture (x, y, size in 1/16), weights (head or body).
        unwrap: plain parts are laid flat as two halves seen along this direction; without it Blender unwraps them."""
        soft = s.inhead(lambda p: melt(s.face(p), s.eyes(p), 0.03))
        parts = []

        def shell(name, mesh, square, normal=None, normals=None):
            parts.append(dict(name=name, shell=mesh, square=square, normal=normal, normals=normals))

        def part(name, fn, grid, count, box, square, kind='body', normal=None, unwrap=None):
            parts.append(
                dict(
                    name=name,
                    fn=fn,
                    grid=grid,
                    count=count,
                    lo=box[:3],
                    hi=box[3:],
                    square=square,
                    kind=kind,
                    normal=normal or fn,
                    unwrap=unwrap,
                )
            )

        part(
            'head',
            s.head,
            0.010,
            1300,
            (-0.35, 1.05, -0.31, 0.35, 1.86, 0.35),
            (0, 9, 7),
            'head',
            lambda p: melt(soft(p), s.head(p), 0.004),
        )
        part('eyes', s.inhead(s.eyes), 0.006, 300, (-0.20, 1.28, 0.06, 0.20, 1.54, 0.28), (0, 5, 4), 'head', soft)
        part(
            'brows',
            s.inhead(s.brows),
            0.005,
            240,
            (-0.22, 1.38, 0.05, 0.22, 1.64, 0.28),
            (15, 6, 1),
            'brows',
            unwrap=(0, 0, 1),
        )
        if s.o['hair']:
            part('hair', s.inhead(s.hair), 0.011, 1700, (-0.36, 0.95, -0.52, 0.36, 1.92, 0.37), (4, 6, 3), 'head')
        if s.o['hat']:
            hat = HATS[s.o['hat']]
            part(
                'hat',
                s.inhead(lambda p: hat.shape(s, p)),
                0.010,
                hat.triangles,
                (-0.56, 1.10, -0.56, 0.56, 2.10, 0.56),
                (10, 0, 3),
                'head',
                unwrap=(0, 0, 1) if hat.flat else None,
            )
        if s.o['hat'] == 'space':
            part(
                'rim',
                s.inhead(lambda p: space_rim(s, p)),
                0.007,
                1300,
                (-0.50, 1.10, -0.30, 0.50, 1.90, 0.50),
                (4, 2, 1),
                'head',
            )
        if s.o['beard']:
            part(
                'beard',
                s.inhead(getattr(s, s.o['beard'])),
                0.007 if s.o['beard'] == 'full' else 0.005,
                700 if s.o['beard'] == 'full' else 260,
                (-0.36, 0.96, -0.16, 0.36, 1.50, 0.42),
                (15, 4, 1),
                'head',
                unwrap=(0, 0, 1),
            )
        part(
            'hands',
            s.gloves if s.o['gloves'] else s.hands,
            0.007,
            1500,
            (-0.78, 0.60, -0.13, 0.78, 0.97, 0.15),
            (7, 3, 4),
            'arm',
            unwrap=B,
        )
        top = getattr(s, s.o['top'])
        dressed = lambda p: melt(top(p), s.sleeves(p), 0.055)
        part('top', top, 0.011, 1500, (-0.40, 0.56, -0.34, 0.40, 1.34, 0.38), (7, 7, 9, 5.5), normal=dressed)
        shell('sleeves', sleeves(s), (7, 12.5, 4.5, 3.5), dressed)
        eyelids = lids(s)
        shell('lids', eyelids, (14, 12.5, 2), normals=lid_normals(soft, eyelids))
        shell('mouths', mouths(s), (11.5, 12.5, 2.5))
        if s.o['over']:
            part(
                'over',
                getattr(s, s.o['over']),
                0.008,
                1900,
                (-0.34, 0.56, -0.34, 0.34, 1.24, 0.40),
                (7, 0, 3),
                unwrap=(0, 0, 1),
            )
        if s.o['top'] == 'hoodie':
            part('cords', s.cords, 0.004, 240, (-0.09, 0.87, 0.08, 0.09, 1.12, 0.23), (15, 5, 1), unwrap=(0, 0, 1))
        part('legs', s.trousers, 0.011, 800, (-0.28, 0.08, -0.24, 0.28, 0.77, 0.28), (11, 3, 4), unwrap=(0, 0, 1))
        part('shoes', s.shoes, 0.009, 700, (-0.24, -0.02, -0.15, 0.24, 0.20, 0.23), (0, 1, 4))
        part('soles', s.soles, 0.009, 400, (-0.24, -0.03, -0.17, 0.24, 0.08, 0.24), (4, 3, 3))
        return parts
