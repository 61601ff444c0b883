"""Faces for players who have no photo of their own: people and animals of one toy family.
    blender -b -P faces.py -- [out folder] [1 2 17 support default ...]"""
import os, sys, random; sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import studio as st, bpy
from sdf import *
from mathutils import Matrix, Euler

SKIN = dict(light='#ffd3ae', warm='#f6b98a', tan='#dd9a69', brown='#a9683f', dark='#7d4a31')
HAIR = dict(black='#38294a', brown='#7a4630', sand='#d69a4e', red='#d4572e', grey='#c3c6dc', white='#f4efff', blue='#3f7be0', pink='#ff7fae')
GROUND = dict(sky=('#2d9be0', '#7fdcff'), sun=('#f59a24', '#ffdf6b'), rose=('#e8557f', '#ffa9b8'), leaf=('#3fa65a', '#a9e878'), violet=('#7b56d0', '#c3a4ff'), turq=('#0f93a8', '#6fe9de'), sand=('#c98556', '#f7d3a0'), night=('#283c86', '#5f86dc'))

# skin, hair style, hair colour, clothes, ground, extras
PEOPLE = [
    ('warm', 'short', 'black', '#24b8c4', 'sun', ''), ('light', 'scarf', '#2fb7c9', '#1f6fc0', 'rose', ''), ('tan', 'curly', 'black', '#ff6f60', 'sky', 'glasses'),
    ('light', 'bob', 'red', '#59b946', 'violet', ''), ('warm', 'quiff', 'brown', '#7b4fc9', 'leaf', 'beard'), ('brown', 'bun', 'black', '#f5b820', 'turq', ''),
    ('light', 'bald', 'grey', '#2f7fd0', 'sand', 'beard glasses'), ('warm', 'scarf', '#e9557a', '#7a3b7e', 'leaf', 'glasses'), ('tan', 'cap', 'black', '#f0524a', 'night', ''),
    ('light', 'tails', 'sand', '#ff8fa8', 'turq', ''), ('dark', 'curly', 'black', '#f5b820', 'rose', ''), ('warm', 'bun', 'grey', '#8a5cc9', 'sky', 'glasses'),
    ('light', 'quiff', 'blue', '#26264f', 'sun', ''), ('tan', 'short', 'black', '#59b946', 'violet', 'moustache'), ('warm', 'bob', 'black', '#f0524a', 'leaf', ''),
    ('brown', 'cap', 'black', '#15a8dd', 'sand', 'beard'), ('light', 'scarf', '#ffc647', '#e0703a', 'night', ''), ('warm', 'curly', 'red', '#12a9b8', 'night', ''),
    ('light', 'short', 'sand', '#f0524a', 'turq', 'phones'), ('tan', 'tails', 'pink', '#2f7fd0', 'sun', ''),
]
# fur, muzzle, ears, ear lining, ground, extras
ANIMALS = [
    ('#f28a35', '#fff1dc', 'pointed', '#5b3140', 'turq', 'cheeks'), ('#a8683f', '#f3cfa0', 'round', '#e0a070', 'leaf', ''), ('#fbf7ff', '#ffffff', 'round', '#35294a', 'rose', 'panda'),
    ('#ffc14a', '#fff4dc', 'round', '#d9792e', 'sky', 'mane'), ('#ffb04a', '#fff1dc', 'pointed', '#ffb9b0', 'violet', 'stripes whiskers'), ('#aab6d6', '#eef1ff', 'big', '#ffc0cc', 'sun', 'koala'),
    ('#fdf3ff', '#ffffff', 'long', '#ffb3c6', 'leaf', ''), ('#ffa6bb', '#ff86a4', 'pointed', '#ff7f9e', 'sky', 'pig'), ('#7fd451', '#d9f59a', 'none', '#fff', 'sand', 'frog'),
    ('#8d96bd', '#f3f4ff', 'pointed', '#d7dcf2', 'night', 'cheeks'), ('#c98450', '#ffe6c4', 'flop', '#8a4a33', 'sun', ''), ('#34427e', '#ffffff', 'none', '#fff', 'rose', 'penguin'),
    ('#ffd94f', '#ffd94f', 'none', '#fff', 'sky', 'chick'), ('#c2c8da', '#ffe9ee', 'big', '#ffa9bd', 'violet', 'whiskers'), ('#8a5a3c', '#f1c79b', 'round', '#e39d80', 'sun', 'monkey'),
    ('#3b3050', '#6c5a8c', 'pointed', '#ff9fb4', 'leaf', 'whiskers'), ('#f4f0ff', '#ffc9c2', 'flop', '#ffb3b0', 'turq', 'cow'), ('#6ac0e8', '#c9f2ff', 'big', '#9fdcf4', 'rose', 'trunk'),
    ('#9d7cf0', '#e2d4ff', 'pointed', '#6a48c8', 'sun', 'horn'), ('#e7c08a', '#fff0d6', 'flop', '#b57a4c', 'night', 'horns'),
]

A = lambda c: np.array(st.rgb(c), np.float32)
def step(x, a, b): t = np.clip((x - a) / (b - a), 0, 1); return t * t * (3 - 2 * t)
def over(c, colour, t): return c + (A(colour) - c) * np.clip(t, 0, 1)[:, None]
def toy(c, **k): return st.toy(c, **{**dict(rough=.42, coat=.22, glow=.18), **k})
def solid(shape, colour, n=90, **k): return mesh(shape, 'part', n=n, mat=toy(colour, **k))
def pair(shape, colour, n=60, **k): return mesh(shape.mirror(0), 'pair', n=n, mat=toy(colour, **k))

def eyes(x=.27, z=.0, y=-.70, size=1.0, ring=None):
    if ring: pair(ellipsoid(.24, .1, .26).at(x, y + .06, z), ring)
    pair(ellipsoid(.105 * size, .06, .145 * size).at(x, y, z), '#261c44', rough=.15, coat=1, glow=.1)
    for s in (1, -1): mesh(ellipsoid(.038, .02, .042).at(s * x - .035, y - .055, z + .055), 'shine', n=24, mat=st.light('#ffffff', 1.2))

def smile(z=-.31, w=.20, y=-.69, open_=False, line='#7a2f42'):
    if open_: solid(common(ellipsoid(w, .07, .15).at(0, y + .02, z), plane((0, 0, 1), z), .03), '#a32b4c')
    else: solid(tube([(w * t, y + .10 * t * t, z - .075 * (1 - t * t)) for t in np.linspace(-1, 1, 11)], .026), line, 70)

# ---------------------------------------------------------------- people
HEAD = melt(ellipsoid(.74, .70, .76), ellipsoid(.55, .55, .4).at(0, -.06, -.42), .25)
def hair_cap(front, sides=-.1):
    """A shell over the head, open at the face: `front` is the height of the hair line, `sides` how far it reaches down."""
    shell = ellipsoid(.84, .82, .86).at(0, .05, .05)
    return carve(shell, melt(box(1.12, 1.2, 2, .4).at(0, -.78, front - 1), box(3, 3, 2, .1).at(0, 0, sides - 1), .1), .1)

def hair(style, colour):
    c = HAIR.get(colour, colour); soft = dict(rough=.45, coat=.25, glow=.3)
    if style == 'short': solid(melt(hair_cap(.40), ellipsoid(.5, .3, .2).rot(0, 12).at(-.1, -.48, .62), .15), c, 130, **soft)
    if style == 'quiff': solid(melt(hair_cap(.46), tube([(-.35, -.5, .62), (.0, -.62, .84), (.38, -.5, .92)], [.2, .27, .15], .1), .12), c, 130, **soft)
    if style == 'curly':
        r = random.Random(3); balls = []
        for i in range(30):
            a, t = r.uniform(0, 6.28), r.uniform(.05, 1.35); p = (.78 * math.sin(t) * math.cos(a), .12 + .72 * math.sin(t) * math.sin(a), .18 + .74 * math.cos(t))
            if p[1] > -.42 or p[2] > .62: balls.append(sphere(r.uniform(.2, .27)).at(*p))
        solid(melt(hair_cap(.46), *balls, .05), c, 150, **soft)
    if style == 'bob': solid(melt(hair_cap(.38, -.62), ellipsoid(.24, .4, .5).at(.76, .02, -.3).mirror(0), ellipsoid(.52, .2, .2).rot(0, -14).at(.12, -.60, .58), .12), c, 140, **soft)
    if style == 'bun': solid(melt(hair_cap(.44), ellipsoid(.42, .2, .2).rot(0, 18).at(-.22, -.58, .56), .1) | sphere(.36).at(0, .1, 1.08), c, 130, **soft)
    if style == 'tails':
        solid(melt(hair_cap(.42), ellipsoid(.3, .18, .18).at(.26, -.60, .56).mirror(0), .08), c, 130, **soft)
        pair(melt(ellipsoid(.25, .25, .38).rot(0, -24).at(1.05, .05, -.12), sphere(.15).at(.88, .05, .2), .12), c, 90, **soft); pair(torus(.12, .06).rot(0, 60).at(.86, .05, .24), '#ffd24a')
    if style == 'cap':
        solid(hair_cap(.30, -.15), c, 120, **soft); solid(common(ellipsoid(.90, .88, .86).at(0, .05, .1), plane((0, 0, -1), -.40), .05), '#f0524a', 120)
        solid(ellipsoid(.62, .55, .085).rot(-10).at(0, -.78, .44), '#d0334f'); solid(sphere(.1).at(0, .05, .97), '#ffd24a', 40)
    if style == 'scarf':
        face = ellipsoid(.60, .8, .72).at(0, -.72, -.06)
        solid(carve(melt(ellipsoid(.92, .88, .95).at(0, .06, .02), ellipsoid(.72, .6, .5).at(0, .02, -.85), .3), face, .09), c, 150, glow=.3)
        solid(tube([(-.5, -.44, -.86), (0, -.66, -1.02), (.52, -.40, -.80)], [.2, .24, .2], .05), c, 90, glow=.3)

def person(skin, style, colour, cloth, extras):
    s = SKIN[skin]; base = A(s)
    def painted(p):
        c = np.tile(base, (len(p), 1)); front = step(-p[:, 1], .2, .4)
        return over(c, '#f9695f', .42 * front * (1 - step(np.hypot((np.abs(p[:, 0]) - .45) / .17, (p[:, 2] + .2) / .11), .2, 1.2)))
    mesh(HEAD, 'head', n=140, mat=toy(s, paint=True, glow=.1), paint=painted)
    if style != 'scarf': pair(ellipsoid(.12, .1, .17).at(.77, .02, -.06), s)
    solid(capsule((0, .05, -.6), (0, .05, -1.1), .26), s, 50); solid(ellipsoid(1.02, .62, .62).at(0, .1, -1.52), cloth, glow=.3); solid(torus(.33, .1).at(0, .04, -1.02), cloth, glow=.3)
    eyes(); solid(ellipsoid(.085, .09, .075).at(0, -.74, -.15), s, 40, glow=.35)
    brow = HAIR.get(colour, HAIR['black']) if style != 'scarf' else HAIR['black']
    for t in (1, -1): solid(tube([(t * (.27 + x), -.675 + abs(x) * .2, .26 - 4 * x * x) for x in np.linspace(-.1, .1, 7)], .032), brow, 50)
    hair(style, colour)
    if 'beard' in extras:
        solid(carve(melt(ellipsoid(.70, .66, .56).at(0, -.04, -.46), sphere(.3).at(0, -.3, -.75), .2), melt(ellipsoid(.50, .6, .42).at(0, -.72, -.02), box(3, 3, 1, .1).at(0, 0, .42), .08), .06), HAIR[colour], 130)
        solid(ellipsoid(.15, .05, .07).at(0, -.70, -.44), '#c94f60', 40)
    else: smile(open_=len(style) % 2 == 0)
    if 'moustache' in extras: pair(ellipsoid(.19, .09, .075).rot(0, 14).at(.14, -.71, -.27), HAIR[colour])
    if 'glasses' in extras:
        for t in (1, -1): solid(torus(.205, .035).rot(90).at(t * .27, -.78, .0), '#2b4fa8', 70)
        solid(capsule((-.07, -.80, .03), (.07, -.80, .03), .03), '#2b4fa8', 30)
    if 'phones' in extras:
        solid(torus(.90, .075).rot(90).at(0, .05, .1) & plane((0, 0, -1), 0), '#2b4fa8', 120); pair(ellipsoid(.17, .26, .3).at(.90, .02, -.04), '#20c7d8')

# ---------------------------------------------------------------- animals
def ears(kind, fur, lining):
    if kind == 'round': pair(ellipsoid(.29, .16, .29).at(.62, .08, .62), fur); pair(ellipsoid(.17, .08, .17).at(.62, -.06, .62), lining)
    if kind == 'big': pair(ellipsoid(.44, .16, .44).at(.84, .1, .42), fur, 80); pair(ellipsoid(.29, .08, .30).at(.84, -.04, .42), lining)
    if kind == 'pointed':
        ear = lambda k: tube([(.48, .06, .45), (.60, .06, .80), (.66, .04, 1.02)], [.29 * k, .19 * k, .05], .1)
        pair(ear(1), fur, 80); pair(ear(.62).at(.01, -.17, -.03), lining, 70)
    if kind == 'long': pair(capsule((.30, .08, .6), (.46, .1, 1.26), .17, .21), fur, 80); pair(capsule((.31, -.05, .7), (.46, -.05, 1.24), .08, .12), lining, 70)
    if kind == 'flop': pair(tube([(.58, .05, .56), (.90, .0, .36), (.97, -.04, -.06)], [.18, .22, .25], .1), lining, 80)

def animal(fur, muzzle, ear, lining, extras):
    head = melt(ellipsoid(.84, .72, .74), ellipsoid(.62, .5, .4).at(0, -.08, -.3), .2); base = A(fur)
    beaked = 'penguin' in extras or 'chick' in extras
    def painted(p):
        x, y, z = np.abs(p[:, 0]), p[:, 1], p[:, 2]; c = np.tile(base, (len(p), 1)); front = step(-y, .1, .25)
        if 'cheeks' in extras: c = over(c, muzzle, front * step(x * .8 - z, .22, .27) * step(-z, -.2, -.1))
        if 'penguin' in extras: c = over(c, muzzle, front * (1 - step(np.minimum(np.hypot((x - .27) / .33, (z - .02) / .4), np.hypot(x / .45, (z + .35) / .35)), .95, 1.02)))
        if 'monkey' in extras: c = over(c, muzzle, front * (1 - step(np.minimum(np.hypot((x - .25) / .34, (z - .05) / .34), np.hypot(x / .58, (z + .3) / .36)), .95, 1.02)))
        if 'panda' in extras: c = over(c, '#35294a', front * (1 - step(np.hypot((x - .31) / .21, (z + .02 + .35 * (x - .31)) / .27), .95, 1.04)))
        if 'stripes' in extras: c = over(c, '#c05a2c', step(np.cos(x * 15.5), .62, .74) * step(z, .33, .38) * front * (x < .5)); c = over(c, '#c05a2c', step(np.cos((z + .12) * 17), .6, .74) * step(x, .60, .66) * (z < .3) * (z > -.45))
        if 'cow' in extras: c = over(c, '#5b3b4c', front * (1 - step(np.hypot((p[:, 0] - .36) / .32, (z - .12) / .40), .93, 1.0)))
        return over(c, '#ff7d86', .38 * front * (1 - step(np.hypot((x - .56) / .15, (z + .17) / .1), .2, 1.2)))
    mesh(head, 'head', n=140, mat=toy(fur, paint=True, glow=.12), paint=painted)
    solid(ellipsoid(.86, .6, .7).at(0, .12, -1.34), fur, glow=.3); ears(ear, fur if 'panda' not in extras else lining, lining)
    if 'mane' in extras: solid(melt(*[sphere(.30).at(.86 * math.cos(a), .16, .04 + .84 * math.sin(a)) for a in np.linspace(0, 6.283, 15)[:-1]], ellipsoid(.85, .3, .85).at(0, .2, 0), .06), '#c9622e', 140, glow=.3)
    if 'frog' in extras:
        pair(sphere(.29).at(.42, -.1, .66), fur); eyes(.42, .70, -.36, 1.15); smile(-.16, .38, -.745, line='#2f7a3f'); return
    eyes(z=.04, y=-.71, size=1.0, ring='#ffffff' if 'cow' in extras else None)
    if beaked:
        solid(melt(capsule((0, -.66, -.17), (0, -.92, -.21), .15, .06).stretch(1.25, 1, 1), ellipsoid(.16, .14, .06).at(0, -.72, -.28), .03), '#ff9c24')
        if 'chick' in extras: solid(tube([(0, 0, .7), (.03, -.05, .92), (.14, -.06, 1.0)], [.1, .08, .05], .04) | tube([(0, 0, .7), (-.1, 0, .9)], [.1, .05]), '#ffb32e', 60)
        return
    if 'trunk' in extras: solid(tube([(0, -.66, -.12), (0, -.92, -.34), (.02, -.98, -.62), (.14, -1.06, -.78)], [.2, .18, .15, .13], .1), fur, 90, glow=.3); smile(-.36, .36, -.68); return
    if 'pig' in extras:
        solid(ellipsoid(.26, .16, .2).at(0, -.74, -.2), muzzle, glow=.3); pair(ellipsoid(.045, .04, .07).at(.09, -.90, -.2), '#b83a62', 40); smile(-.42, .13, -.66); return
    if 'koala' in extras: solid(ellipsoid(.17, .17, .25).at(0, -.76, -.12), '#3a3358', 70, coat=.8); smile(-.43, .12, -.66); return
    flat = 'monkey' in extras
    if not flat: solid(melt(ellipsoid(.21, .17, .17).at(.13, -.68, -.29).mirror(0), ellipsoid(.18, .14, .13).at(0, -.68, -.41), .08), muzzle, 90, glow=.25)
    solid(ellipsoid(.115, .08, .08).at(0, -.84 if not flat else -.74, -.19), '#43264a' if 'monkey' not in extras else '#8a4a3c', 50, coat=.9)
    smile(-.36, .12, -.85 if not flat else -.71, line='#5b2f45')
    if 'whiskers' in extras:
        for t in (1, -1):
            for h in (0, 1): solid(capsule((t * .42, -.70, -.28 - .1 * h), (t * .82, -.62, -.22 - .17 * h), .02), '#ffffff', 50)
    if 'horn' in extras: solid(lathe([(0, 0), (.15, 0), (0, .62)], .03).flute(6, .1).rot(14).at(0, -.36, .6), '#ffd24a', 70)
    if 'horns' in extras: pair(tube([(.34, 0, .62), (.50, .04, .92), (.74, .02, 1.02)], [.13, .1, .05], .06), '#fff0d6', 80)

# ---------------------------------------------------------------- pictures
def support():
    """The help desk: a friendly face with a headset."""
    person('light', 'quiff', 'brown', '#15b6d8', 'phones'); solid(tube([(-.90, -.1, -.2), (-.78, -.62, -.50), (-.36, -.86, -.52)], .035, .05), '#2b4fa8', 90); solid(ellipsoid(.11, .08, .075).at(-.32, -.88, -.51), '#26264f', 40)

def unknown():
    """Nobody in particular: a plain pale figure."""
    pale = '#e4f3ff'; solid(HEAD, pale, 130, glow=.3); solid(ellipsoid(1.05, .62, .72).at(0, .1, -1.58), pale, glow=.3); eyes(size=.9); smile(line='#3f6fae')

def picture(name, path):
    st.begin(96); number = int(name) - 1 if name.isdigit() else None
    if name == 'support': support(); ground = 'night'
    elif name == 'default': unknown(); ground = 'sky'
    elif number % 2 == 0: skin, style, colour, cloth, ground, extras = PEOPLE[number // 2]; person(skin, style, colour, cloth, extras)
    else: fur, muzzle, ear, lining, ground, extras = ANIMALS[number // 2]; animal(fur, muzzle, ear, lining, extras)
    tall = number is not None and (ANIMALS[number // 2][2] in ('long', 'pointed', 'big') if number % 2 else PEOPLE[number // 2][1] == 'bun')
    st.lights(center=(0, 0, -.1), radius=1.3); st.camera(pitch=3, yaw=-10, lens=100, look=(0, 0, .22 if tall else .06), scale=2.75 if tall else 2.45)
    st.shoot(path, 512, post=st.stage(*GROUND[ground], star=0, glow=.12), ss=1)

if __name__ == '__main__':
    a = sys.argv[sys.argv.index('--') + 1:] if '--' in sys.argv else []
    for name in a[1:] or [*map(str, range(1, 41)), 'support', 'default']: picture(name, f'{a[0] if a else "out"}/face-{name}.png')
