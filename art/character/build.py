"""Makes the models of the people in looks.py, one GLB each.

blender -b -P art/run.py -- character/build.py OUT [name ...]
"""

import os
import time
from dataclasses import dataclass

import bpy
import numpy as np
from character import clips, figure, looks, paint, rig, shells
from character.surfaces import SURFACES
from studio import model_file, patterns, solids, surface_nets
from studio.solids import vec

HEIGHT = 1.75
ARMPIT = rig.SHOULDER + vec(0, -0.09, 0)


@dataclass
class Body:
    points: np.ndarray
    normals: np.ndarray
    uv: np.ndarray
    triangles: np.ndarray
    weights: np.ndarray
    part: np.ndarray
    """Index of each triangle's part."""
    names: list

    def of(self, name):
        """Mask of the triangles that belong to the part."""
        return self.part == self.names.index(name) if name in self.names else np.zeros(len(self.part), bool)


def thin(points, quads, count, symmetric):
    """Reduces the mesh and unwraps it, with Blender."""
    me = bpy.data.meshes.new('part')
    me.from_pydata(points.tolist(), [], quads.tolist())
    o = bpy.data.objects.new('part', me)
    bpy.context.scene.collection.objects.link(o)
    bpy.context.view_layer.objects.active = o
    o.select_set(True)
    triangles = sum(len(q.vertices) - 2 for q in me.polygons)
    if triangles > count:
        m = o.modifiers.new('thin', 'DECIMATE')
        m.ratio = count / triangles
        m.use_symmetry = symmetric
        m.symmetry_axis = 'X'
        m.use_collapse_triangulate = True
        bpy.ops.object.modifier_apply(modifier='thin')
    bpy.ops.object.mode_set(mode='EDIT')
    bpy.ops.mesh.select_all(action='SELECT')
    bpy.ops.mesh.quads_convert_to_tris()
    bpy.ops.uv.smart_project(angle_limit=np.radians(66), island_margin=0.012, area_weight=0.3)
    bpy.ops.object.mode_set(mode='OBJECT')
    me = o.data
    v = np.zeros(len(me.vertices) * 3)
    me.vertices.foreach_get('co', v)
    f = np.zeros(len(me.loops), int)
    me.loops.foreach_get('vertex_index', f)
    uv = np.zeros(len(me.loops) * 2)
    me.uv_layers[0].data.foreach_get('uv', uv)
    bpy.data.objects.remove(o)
    return v.reshape(-1, 3), f.reshape(-1, 3), uv.reshape(-1, 3, 2)


def facing(corners):
    return solids.unit(np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0]))


def lay_face(corners, uv):
    """UV layout: the face is projected from the front, everything else is in a strip above it."""
    front = facing(corners)[:, 2] > 0.30
    x = corners[front][..., :2]
    a, b = x.reshape(-1, 2).min(0), x.reshape(-1, 2).max(0)
    uv[front] = (x - a) / (b - a) * vec(0.98, 0.70) + 0.01
    uv[~front] = uv[~front] * vec(1, 0.27) + vec(0, 0.73)
    return uv


def lay_flat(corners, direction, mirrored):
    """Projects a part as two flat halves: few seams, so few duplicated vertices. Returns texture coordinates and an
    order of triangles: the outermost come last, so that they are painted where the projection overlaps."""
    z = solids.unit(direction)
    m = np.sign(corners[:, :, 0].mean(1)) if mirrored else np.ones(len(corners))
    flip = np.stack([m, m * m, m * m], 1)
    corners, normal = corners * flip[:, None], facing(corners) * flip
    x = rig.ARM if mirrored else solids.unit(np.cross(vec(0, 1, 0), z))
    flat = np.stack([corners @ x, corners @ np.cross(z, x)], 2)
    a, b = flat.reshape(-1, 2).min(0), flat.reshape(-1, 2).max(0)
    flat = (flat - a) / (b - a)
    back = normal @ z < 0
    depth = (corners @ z).mean(1)
    order = np.argsort(np.abs(depth - depth.mean()))
    if back.mean() < 0.03:
        return flat * 0.96 + 0.02, order
    return flat * vec(0.46, 0.96) + vec(0.02, 0.02) + back[:, None, None] * vec(0.5, 0), order


def visible(fig, part):
    """High-resolution surface of a part, without what other parts always cover."""
    v, q = surface_nets.sampled_net(part['fn'], part['lo'], part['hi'], part['grid'])
    v = solids.settle(part['fn'], v, 2)
    deep = 0.012 if part['kind'] == 'head' else 0.030
    hidden = np.zeros(len(v), bool)
    for other in fig.parts:
        if other['name'] not in (part['name'], 'top', 'brows') and 'fn' in other:
            hidden |= other['fn'](v) < -deep
    q = q[~hidden[q].all(1)]
    used = np.unique(q)
    number = np.zeros(len(v), int)
    number[used] = np.arange(len(used))
    return v[used], number[q]


def unfolded(points, normals, triangles):
    """Reducing the mesh may fold a triangle over, so that it faces inwards on top of its neighbours."""
    return triangles[(facing(points[triangles])[:, None] * normals[triangles]).sum((1, 2)) > 0]


def smooth_normals(shell):
    corners = shell.points[shell.triangles]
    flat = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
    total = np.zeros_like(shell.points)
    for corner in range(3):
        np.add.at(total, shell.triangles[:, corner], flat)
    return solids.unit(total)


def assemble(fig, detail):
    points, normals, uvs, triangles, weights, owner = [], [], [], [], [], []
    base = 0
    for k, part in enumerate(fig.parts):
        x, y, wide, *high = part['square']
        square = np.array([wide, *(high or [wide])])
        if 'shell' in part:
            own = part['shell']
            points.append(own.points)
            normals.append(smooth_normals(own) if part['normals'] is None else part['normals'])
            if part['normal']:  # melts into its neighbours where it shows
                shown = patterns.smooth_step(-0.030, -0.018, part['normal'](own.points))[:, None]
                melted = solids.normals(part['normal'], own.points, 0.002)
                normals[-1] = solids.unit(normals[-1] * (1 - shown) + melted * shown)
            uvs.append((own.uv * 0.96 + 0.02) * square / 16 + np.array([x, y]) / 16)
            triangles.append(own.triangles + base)
            weights.append(own.weights)
            owner += [k] * len(own.triangles)
            base += len(own.points)
            continue
        v, f, uv = thin(
            *visible(fig, part), int(part['count'] * (1 if part['name'] == 'hands' else detail)), part['name'] != 'hair'
        )
        v = solids.settle(part['fn'], v, 3, 0.006)
        if part['name'] == 'head':
            uv = lay_face(v[f], uv)
        elif part['unwrap'] is not None:
            uv, order = lay_flat(v[f], part['unwrap'], part['name'] == 'hands')
            f, uv = f[order], uv[order]
        key = np.concatenate([f.reshape(-1, 1), np.round(uv.reshape(-1, 2) * 4096)], 1)
        _, first, inverse = np.unique(key, axis=0, return_index=True, return_inverse=True)
        own = f.ravel()[first]
        points.append(v[own])
        normals.append(solids.normals(part['normal'], v, 0.002)[own])
        uvs.append((uv.reshape(-1, 2)[first] * square + (x, y)) / 16)
        own_triangles = inverse.reshape(-1, 3)
        if part['name'] != 'legs':  # the trousers bend so far that a fold may open, which would be a hole
            own_triangles = unfolded(points[-1], normals[-1], own_triangles)
        triangles.append(own_triangles + base)
        weights.append(rig.field(fig, v, part['kind'])[own])
        owner += [k] * len(triangles[-1])
        base += len(own)
    joined = [np.concatenate(a) for a in (points, normals, uvs, triangles, weights)]
    return Body(*joined, np.array(owner), [q['name'] for q in fig.parts])


def texels(body, size):
    """Which texels are covered, and the position, normal and part of each."""
    own, bar = paint.raster(body.uv, body.triangles, size)
    have = own >= 0
    corners, share = body.triangles[own[have]], bar[have][..., None]
    normal = solids.unit((body.normals[corners] * share).sum(1))
    return have, (body.points[corners] * share).sum(1), normal, body.part[own[have]]


def contact_shadow(fig, body, size):
    """Ambient occlusion: 1 in the open, less where parts meet."""
    small = size if size < 700 else size // 2
    have, p, n, part = texels(body, small)

    def solid(x):
        d = np.full(len(x), 9.0)
        for q in fig.parts:
            if q['name'] not in ('eyes', 'brows') and 'fn' in q:
                near = ((x > np.array(q['lo']) - 0.1) & (x < np.array(q['hi']) + 0.1)).all(1)
                d[near] = np.minimum(d[near], q['fn'](x[near]))
        return d

    for k, q in enumerate(
        fig.parts
    ):  # flat triangles lie below the round surface, which would cause blotchy shading
        if 'fn' in q:
            p[part == k] = solids.settle(q['fn'], p[part == k], 2)
    names = np.array([q['name'] for q in fig.parts])[part]
    lid = names == 'lids'
    p[lid], n[lid] = shells.close_lids(p[lid]), n[lid] @ rig.turn((1, 0, 0), shells.SHUT).T
    shade = np.ones((small, small, 1))
    shadow = paint.shade(solid, p + n * 0.001, n)
    # Areas that become visible when people move must not be black.
    shadow[names == 'mouths'] = 1
    left = np.abs(p) * (1, 0, 0) + p * (0, 1, 1)
    for names_there, place, near, far in (
        (('sleeves',), rig.SHOULDER, 0.09, 0.14),
        (('top', 'over'), ARMPIT, 0.13, 0.21),
    ):
        there = np.isin(names, names_there)
        distance = np.linalg.norm(left - place, axis=1)
        shadow[there] = np.maximum(shadow, patterns.smooth_step(far, near, distance))[there]
    shade[have, 0] = shadow
    shade = paint.spread(shade, have, 8)
    k = size * 2 // small
    shade = np.repeat(np.repeat(shade, k, 0), k, 1)[..., 0]
    for axis in (0, 1):
        for far in (1, 2):
            shade = (np.roll(shade, far, axis) + 2 * shade + np.roll(shade, -far, axis)) / 4
    return shade


def colour(fig, art, body, size):
    """The texture (size, size, 4), painted at twice the size; alpha is 0 in the gaps of bandages."""
    have, p, n, part = texels(body, size * 2)
    paints = np.ones((len(p), 4))
    for k, q in enumerate(fig.parts):
        m = part == k
        paints[m, :3] = getattr(art, q['name'])(p[m], n[m])
        paints[m, 3] = art.cover(q['name'], p[m])
    picture = np.zeros((size * 2, size * 2, 4))
    picture[have] = paints
    dark = 0.42 + 0.58 * contact_shadow(fig, body, size)[..., None]
    picture[..., :3] *= dark ** np.array([0.85, 1.05, 1.0])  # keeps shadows warm and saturated
    return paint.spread(picture, have, 12).reshape(size, 2, size, 2, 4).mean((1, 3))


def bone_names(style):
    """Bone names as other tools write them."""
    if style != 'bip01':
        return rig.NAMES
    own = {'chest': ' Spine1', 'head': ' Head', 'hand_right': ' R Hand'}
    return [n if n == 'Root' or n.startswith('Bip01') else 'Bip01' + own.get(n, n) for n in rig.NAMES]


def gun_in_hand(scale):
    """Constants of the games: rotation of the revolver, the palm of a hand of this length, the revolver's grip."""
    turn = vec(0.1892762088, 0.6813035423, 0.6813035423, 0.1892762088)
    turn /= np.linalg.norm(turn)
    axis, w = turn[:3], turn[3]
    grip = vec(-0.077, 0.017, -0.088)
    turned_grip = grip + 2 * np.cross(axis, np.cross(axis, grip) + w * grip)
    place = vec(-0.018, 0.113, -0.019) * (rig.HAND * scale / 0.12709) - turned_grip
    return rig.INDEX['hand_right'], turn.tolist(), place.tolist()


def build(out, name, look):
    start = time.time()
    fig = figure.Figure(**look.get('shape', {}))
    art = paint.Paint(fig, **look.get('colours', {}))
    body = assemble(fig, look.get('detail', 1))
    picture = colour(fig, art, body, look.get('texture', 1024))
    low, high = body.points[:, 1].min(), body.points[:, 1].max()
    scale = HEIGHT / (high - low)
    body.points = (body.points - vec(0, low, 0)) * scale
    place = rig.PLACE * scale
    place[1:, 1] -= low * scale
    surfaces = SURFACES[look.get('surface', 'plain')](body, picture, look.get('quality', 90))
    skeleton = (bone_names(look.get('bones')), place, rig.FRAME, rig.PARENT, look.get('turned', 0))
    moves = clips.bake(look['clips'], scale, -low) if 'clips' in look else ()
    path = f'{out}/{name}.glb'
    uv = body.uv * (1, -1) + (0, 1)
    gun = gun_in_hand(scale) if look.get('clips') == 'games' else None
    model_file.write(path, skeleton, body.points, body.normals, uv, *rig.top4(body.weights), surfaces, moves, gun)
    size = os.path.getsize(path) // 1024
    print(
        f'{name}: {len(body.triangles)} triangles, {len(body.points)} points, {size} kB, {time.time() - start:.0f} s',
        flush=True,
    )


def main(out, *names):
    os.makedirs(out, exist_ok=True)
    bpy.ops.wm.read_factory_settings(use_empty=True)
    for name in names or looks.LOOKS:
        build(out, name, looks.LOOKS.get(name) or looks.DANCERS[name])
