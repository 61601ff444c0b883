"""Small icons of the app: every one a fat toy that still reads at 24 px.
    blender -b -P icons.py -- [out folder] [gem lock ...]"""
import os, sys; sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import studio as st, bpy, bmesh
from sdf import *
from castle import put, twin
from mathutils import Matrix, Euler

PAINT = dict(
    blue=('#45a6ff', '#1c5ac8'), sky=('#8fe0ff', '#3a9cea'), turquoise=('#24d3d6', '#0c85b8'), coral=('#ff6f60', '#d0334f'),
    cream=('#fff6e4', '#e9c6a8'), white=('#ffffff', '#c9d8ff'), steel=('#dbe4ff', '#8b97d8'), grey=('#b8c2dc', '#737da6'),
    navy=('#33508f', '#1c2b62'), wood=('#c98452', '#8a4a3c'), green=('#7fdc58', '#2f9f56'), orange=('#ffa53a', '#e8622e'), skin=('#ffd0a0', '#f09a6c'), violet=('#b184ff', '#6a3fc6'),
)

def paint(name):
    return st.gold() if name == 'gold' else st.toy(*PAINT[name], rough=.28, coat=.6, glow=.32)

def slab(points, depth, mat, y=0.0, edge=.06, at=(0, 0), turn=0, n=110):
    """An outline drawn in x and z, standing upright, its middle at depth y."""
    o = mesh(prism(points, depth, edge).rot(90), 'slab', n=n, mat=paint(mat))
    o.matrix_world = Matrix.Translation((at[0], y, at[1])) @ Matrix.Rotation(math.radians(turn), 4, 'Y'); return o

def solid(shape, mat, n=110): return mesh(shape, 'solid', n=n, mat=paint(mat))
def rod(points, r, mat, k=.0): return solid(tube([(x, y, z) for x, y, z in points], r, k), mat)
def arc(r, a0, a1, y=0.0, at=(0, 0), n=26): return [(at[0] + r * math.cos(math.radians(a)), y, at[1] + r * math.sin(math.radians(a))) for a in np.linspace(a0, a1, n)]
def square(w, h): return [(-w / 2, -h / 2), (w / 2, -h / 2), (w / 2, h / 2), (-w / 2, h / 2)]

def facets(points, bevel, mats):
    """Hull of the points with flat faces and soft edges; the materials take turns round it, which makes it sparkle."""
    bm = bmesh.new()
    for p in points: bm.verts.new(p)
    bmesh.ops.convex_hull(bm, input=bm.verts); bmesh.ops.dissolve_limit(bm, angle_limit=.03, verts=bm.verts, edges=bm.edges)
    bmesh.ops.bevel(bm, geom=bm.edges[:], offset=bevel, segments=3, profile=.6, affect='EDGES', clamp_overlap=True)
    bmesh.ops.recalc_face_normals(bm, faces=bm.faces)
    for f in bm.faces: f.material_index = 0 if f.normal.z > .9 else (round(math.atan2(f.normal.y, f.normal.x) / math.pi * 8) + (f.normal.z > 0)) % len(mats)
    me = bpy.data.meshes.new('facets'); bm.to_mesh(me); bm.free()
    for m in mats: me.materials.append(m)
    return add(me, 'facets')

def brilliant(r, colours, flat=1.0):
    """Cut gem, standing on its point, its table up."""
    ring = lambda R, z, n, turn=0: [(R * math.cos(2 * math.pi * (i + turn) / n), flat * R * math.sin(2 * math.pi * (i + turn) / n), z) for i in range(n)]
    mats = [st.toy(c, c, rough=.1, coat=1, glow=.5, emit=.15) for c in colours]
    return facets(ring(r * .58, r * .50, 8, .5) + ring(r, r * .12, 8, 0) + ring(r * .05, -r * .95, 4), r * .035, mats)

CYAN, VIOLET = ('#86f7ff', '#2fd3fb', '#1f9ff2'), ('#e0bbff', '#b27bff', '#8148e0')

# ---------------------------------------------------------------- one function per icon
def audio():
    slab([(-.62, -.30), (.1, -.86), (.1, .86), (-.62, .30)], .6, 'white', edge=.11); solid(box(.52, .56, .74, .16).at(-.74, 0, 0), 'sky')
    for r, a in ((.42, 44), (.84, 46)): rod(arc(r, -a, a, at=(.16, 0)), .115, 'gold')

def history():
    solid(cyl(.68, .3, .09).rot(90).at(0, .15, 0), 'blue'); solid(cyl(.53, .1, .04).rot(90).at(0, -.12, 0), 'cream')
    rod([(0, -.26, .30), (0, -.26, 0), (.22, -.26, -.14)], .065, 'navy')
    rod(arc(.93, 146, -140), .115, 'gold')
    slab([(-.31, 0), (.31, 0), (0, .44)], .28, 'gold', at=(-.78, .54), turn=-150, edge=.07)

def gem():
    put(brilliant(1, CYAN, .9), rz=11)

def sword(turn, y):
    old = set(bpy.data.objects)
    slab([(-.17, -.25), (.17, -.25), (.17, 1.0), (0, 1.32), (-.17, 1.0)], .16, 'white', edge=.05)
    slab(square(.09, 1.0), .2, 'sky', at=(0, .36), edge=.03)
    solid(capsule((-.34, 0, -.3), (.34, 0, -.3), .105), 'gold'); solid(capsule((0, 0, -.36), (0, 0, -.66), .095), 'coral'); solid(sphere(.15).at(0, 0, -.80), 'gold', 60)
    for o in set(bpy.data.objects) - old: o.matrix_world = Matrix.Translation((0, y, 0)) @ Matrix.Rotation(math.radians(turn), 4, 'Y') @ Matrix.Translation((0, 0, -.22)) @ o.matrix_world

def swords(): sword(42, .14); sword(-42, -.14)

def cup(z=0.0, s=1.0):
    old = set(bpy.data.objects)
    solid(lathe([(0, 0), (.34, 0), (.30, .12), (.11, .20), (.11, .34), (.42, .56), (.56, 1.12), (.46, 1.12), (.36, .66), (0, .5)], .04), 'gold')
    for t in (1, -1): rod([(t * x, 0, z_) for x, z_ in ((.44, .98), (.74, 1.0), (.80, .78), (.66, .58), (.38, .56))], .075, 'gold', .04)
    slab(star(5, .24, .13), .12, 'white', y=-.50, at=(0, .84), edge=.025)
    for o in set(bpy.data.objects) - old: o.matrix_world = Matrix.Translation((0, 0, z)) @ Matrix.Scale(s, 4) @ o.matrix_world

def podium():
    for x, h, c in ((0, .62, 'blue'), (-.66, .42, 'turquoise'), (.66, .28, 'coral')): put(rbox(.68, .66, h, .08, mat=paint(c)), x, 0, h / 2)
    cup(.60, 1.12)

def level():
    slab(star(8, 1, .79), .26, 'sky', edge=.06, turn=22.5); slab(star(8, .84, .66), .26, 'blue', y=-.06, edge=.05, turn=22.5)

def lock():
    rod([(-.42, 0, .0), *arc(.42, 180, 0, at=(0, .42)), (.42, 0, 0)], .145, 'steel')
    slab(square(1.5, 1.16), .62, 'gold', at=(0, -.48), edge=.2)
    solid(sphere(.17).stretch(1, .4, 1).at(0, -.31, -.38), 'navy', 60); solid(capsule((0, -.31, -.42), (0, -.31, -.70), .075, .09), 'navy', 60)

def figure(head, body, x=0.0, y=0.0, s=1.0):
    old = set(bpy.data.objects)
    solid(sphere(.47).at(0, 0, .50), head); solid(common(ellipsoid(.86, .50, .82).at(0, 0, -.86), plane((0, 0, -1), .86), .16), body)
    for o in set(bpy.data.objects) - old: o.matrix_world = Matrix.Translation((x, y, 0)) @ Matrix.Scale(s, 4) @ o.matrix_world

def member(): figure('grey', 'grey')
def member_active(): figure('skin', 'turquoise')

def crown():
    teeth = [(-1, 0), (-1.04, 1.12), (-.5, .56), (0, 1.40), (.5, .56), (1.04, 1.12), (1, 0)]
    body = prism(teeth, .34, .09).rot(90); solid(body, 'gold', 140)
    for x, z, c in ((-1.04, 1.20, 'coral'), (0, 1.52, 'coral'), (1.04, 1.20, 'coral')): solid(sphere(.17).at(x, 0, z), c, 50)
    solid(box(2.08, .44, .34, .12).at(0, 0, .08), 'orange')
    for x, c in ((-.6, 'sky'), (0, 'sky'), (.6, 'sky')): solid(ellipsoid(.13, .08, .11).at(x, -.21, .08), c, 50)

def bell():
    old = set(bpy.data.objects)
    solid(lathe([(0, 0), (.92, 0), (.88, .18), (.62, .42), (.56, .95), (.32, 1.32), (0, 1.38)], [0, .06, .12, .2, .25, .2, .1]), 'gold', 140)
    solid(torus(.13, .06).rot(90).at(0, 0, 1.47), 'gold', 60); solid(sphere(.27).at(0, 0, -.17), 'coral', 70)
    for o in set(bpy.data.objects) - old: o.matrix_world = Matrix.Rotation(math.radians(14), 4, 'Y') @ o.matrix_world

def verified():
    slab(star(8, 1, .80), .3, 'blue', edge=.09, turn=22.5); rod([(-.42, -.2, .02), (-.1, -.2, -.32), (.46, -.2, .34)], .135, 'white')

def gear():
    tooth = box(.42, .40, .44, .1).at(.86, 0, 0); wheel = lathe([(.36, -.2), (.80, -.2), (.80, .2), (.36, .2)], .06)
    ring = S(lambda p: np.hypot(np.maximum(np.abs(np.hypot(p[:, 0], p[:, 1]) - .58) - .16, 0), np.maximum(np.abs(p[:, 2]) - .12, 0)) - .09)
    solid(melt(ring, tooth.ring(8, math.pi / 8), .08).rot(90), 'steel', 150); solid(torus(.37, .075).rot(90).at(0, -.17, 0), 'blue', 90)

def stall():
    put(rbox(1.9, .7, .62, .08, mat=paint('turquoise')), 0, 0, -.62); put(rbox(2.06, .86, .14, .05, mat=paint('cream')), 0, -.02, -.28)
    for x in (-.86, .86): solid(capsule((x, .02, -.3), (x, .02, .5), .07), 'wood', 70)
    for i in range(5):
        awning = melt(box(.415, .7, .20, .06).rot(28).at(0, .0, .14), capsule((0, -.36, -.14), (0, -.36, .0), .2), .06)
        put(solid(awning, 'coral' if i % 2 == 0 else 'white', 70), (i - 2) * .42, -.08, .54)
    for x, c in ((-.5, 'orange'), (-.12, 'green'), (.3, 'gold')): solid(sphere(.19).at(x, -.12, -.08), c, 50)

def bubble(w, h, mat, x, z, y, tail):
    old = set(bpy.data.objects)
    solid(melt(box(w, .42, h, .205), capsule((tail * w * .22, 0, -h * .35), (tail * w * .40, 0, -h * .74), .17, .035), .1), mat)
    for o in set(bpy.data.objects) - old: put(o, x, y, z)

def bubbles():
    bubble(1.5, 1.06, 'turquoise', -.30, .38, .2, -1); bubble(1.5, 1.06, 'white', .32, -.28, -.22, 1)
    for i in (-1, 0, 1): solid(sphere(.115).at(.32 + .36 * i, -.44, -.28), 'blue', 40)

def bars():
    for x, h, c in ((-.66, .75, 'coral'), (0, 1.25, 'gold'), (.66, 1.8, 'turquoise')): solid(box(.5, .5, h, .13).at(x, 0, h / 2), c, 90)

def arrow():
    slab([(-.95, -.26), (.06, -.26), (.06, -.78), (1.0, 0), (.06, .78), (.06, .26), (-.95, .26)], .42, 'white', edge=.12)

def friends():
    figure('skin', 'coral', .58, .45, .84); figure('skin', 'turquoise', -.34, 0)

def bag():
    solid(box(1.5, .8, 1.55, .34), 'coral'); solid(box(1.1, .3, .66, .14).at(0, -.42, -.36), 'orange')
    rod(arc(.26, 0, 180, at=(0, .74)), .09, 'navy'); solid(box(1.56, .5, .42, .18).at(0, -.24, .36), 'orange'); solid(box(.24, .2, .34, .07).at(0, -.5, .16), 'gold', 60)
    for t in (1, -1): solid(box(.3, .5, .7, .13).at(t * .82, .02, -.36), 'violet', 70)

def hand():
    """A mascot glove; the tip of its finger points to the lower left corner."""
    old = set(bpy.data.objects)
    palm = melt(box(.92, .5, .86, .24), capsule((-.26, 0, -.2), (-.28, -.02, -1.12), .19, .165), capsule((.40, -.1, .1), (.66, -.16, -.38), .16, .14), .07)
    solid(palm, 'white', 150)
    for i in (0, 1, 2): solid(capsule((.02 + .235 * i, -.17, -.18), (.02 + .235 * i, -.25, -.48 + .05 * i), .155), 'white', 70)
    solid(box(.98, .56, .3, .13).at(0, 0, .60), 'gold'); solid(box(.84, .46, .62, .14).at(0, 0, .96), 'blue')
    for o in set(bpy.data.objects) - old: o.matrix_world = Matrix.Rotation(math.radians(45), 4, 'Y') @ o.matrix_world

ICONS = {'audio': audio, 'history': history, 'gem': gem, 'home': swords, 'leaderboard': podium, 'level': level, 'lock': lock, 'member': member, 'owner': crown,
         'member-active': member_active, 'notifications': bell, 'verified': verified, 'settings': gear, 'shop': stall, 'social': bubbles, 'stats': bars,
         'back': arrow, 'friends': friends, 'items': bag, 'hand': hand}
# seen straight from the front, so that their outline stays even
FLAT = ('level', 'verified', 'hand', 'back')

def picture(name, path):
    st.begin(128); ICONS[name](); flat = name in FLAT
    st.lights(yaw=0 if flat else -14); st.camera(pitch=26 if name == 'gem' else 0 if flat else 10, yaw=0 if flat else -14, lens=110, margin=.012, size=400 if name == 'hand' else 200)
    st.shoot(path, 360 if name == 'hand' else 200)

if __name__ == '__main__':
    a = sys.argv[sys.argv.index('--') + 1:] if '--' in sys.argv else []
    for name in a[1:] or ICONS: picture(name, f'{a[0] if a else "out"}/icon-{name}.png')
