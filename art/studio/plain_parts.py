"""Fat, plain parts for icons: slabs, rods, cut gems, in a few strong colours."""

import bmesh, bpy
from studio import scene as st
from mathutils import Matrix
from studio.shapes import *


PAINT = dict(
    blue=('#45a6ff', '#1c5ac8'),
    sky=('#8fe0ff', '#3a9cea'),
    turquoise=('#24d3d6', '#0c85b8'),
    coral=('#ff6f60', '#d0334f'),
    cream=('#fff6e4', '#e9c6a8'),
    white=('#ffffff', '#c9d8ff'),
    steel=('#dbe4ff', '#8b97d8'),
    grey=('#b8c2dc', '#737da6'),
    navy=('#33508f', '#1c2b62'),
    wood=('#c98452', '#8a4a3c'),
    green=('#7fdc58', '#2f9f56'),
    orange=('#ffa53a', '#e8622e'),
    skin=('#ffd0a0', '#f09a6c'),
    violet=('#b184ff', '#6a3fc6'),
)


def paint(name):
    return st.gold() if name == 'gold' else st.toy(*PAINT[name], rough=0.28, coat=0.6, glow=0.32)


def slab(points, depth, mat, y=0.0, edge=0.06, at=(0, 0), turn=0, n=110):
    """An outline drawn in x and z, standing upright, its middle at depth y."""
    o = mesh(prism(points, depth, edge).rot(90), 'slab', n=n, mat=paint(mat))
    o.matrix_world = Matrix.Translation((at[0], y, at[1])) @ Matrix.Rotation(math.radians(turn), 4, 'Y')
    return o


def solid(shape, mat, n=110):
    return mesh(shape, 'solid', n=n, mat=paint(mat))


def rod(points, r, mat, k=0.0):
    return solid(tube([(x, y, z) for x, y, z in points], r, k), mat)


def arc(r, a0, a1, y=0.0, at=(0, 0), n=26):
    return [
        (at[0] + r * math.cos(math.radians(a)), y, at[1] + r * math.sin(math.radians(a)))
        for a in np.linspace(a0, a1, n)
    ]


def square(w, h):
    return [(-w / 2, -h / 2), (w / 2, -h / 2), (w / 2, h / 2), (-w / 2, h / 2)]


def facets(points, bevel, mats):
    """Hull of the points with flat faces and soft edges; the materials take turns round it, which makes it sparkle."""
    bm = bmesh.new()
    for p in points:
        bm.verts.new(p)
    bmesh.ops.convex_hull(bm, input=bm.verts)
    bmesh.ops.dissolve_limit(bm, angle_limit=0.03, verts=bm.verts, edges=bm.edges)
    bmesh.ops.bevel(bm, geom=bm.edges[:], offset=bevel, segments=3, profile=0.6, affect='EDGES', clamp_overlap=True)
    bmesh.ops.recalc_face_normals(bm, faces=bm.faces)
    for f in bm.faces:
        f.material_index = (
            0
            if f.normal.z > 0.9
            else (round(math.atan2(f.normal.y, f.normal.x) / math.pi * 8) + (f.normal.z > 0)) % len(mats)
        )
    me = bpy.data.meshes.new('facets')
    bm.to_mesh(me)
    bm.free()
    for m in mats:
        me.materials.append(m)
    return add(me, 'facets')


def brilliant(r, colours, flat=1.0):
    """Cut gem, standing on its point, its table up."""
    ring = lambda R, z, n, turn=0: [
        (R * math.cos(2 * math.pi * (i + turn) / n), flat * R * math.sin(2 * math.pi * (i + turn) / n), z)
        for i in range(n)
    ]
    mats = [st.toy(c, c, rough=0.1, coat=1, glow=0.5, emit=0.15) for c in colours]
    return facets(
        ring(r * 0.58, r * 0.50, 8, 0.5) + ring(r, r * 0.12, 8, 0) + ring(r * 0.05, -r * 0.95, 4), r * 0.035, mats
    )


CYAN, VIOLET = ('#86f7ff', '#2fd3fb', '#1f9ff2'), ('#e0bbff', '#b27bff', '#8148e0')
