"""A small GLB writer: one skinned mesh, one texture for each of its materials, many clips."""

import json
import struct
from dataclasses import dataclass, field

import numpy as np

CLAMP, MIRROR = 33071, 33648


@dataclass
class Surface:
    """Triangles that share a material."""

    triangles: np.ndarray
    picture: bytes
    extras: dict = field(default_factory=dict)
    glow: bytes | None = None
    clear: bool = False
    """True when the texture's alpha channel is used."""
    wrap: int = CLAMP
    roughness: float = 0.5
    colour: tuple = (1, 1, 1)
    """Linear, multiplied with picture and glow."""


def quat(m):
    """3x3 rotations (..., 3, 3) to quaternions x, y, z, w."""
    m = np.asarray(m, float)
    s = m.shape[:-2]
    m = m.reshape(-1, 3, 3)
    t = np.trace(m, axis1=1, axis2=2)
    c = np.stack([m[:, 0, 0], m[:, 1, 1], m[:, 2, 2], t], 1)
    k = c.argmax(1)
    q = np.zeros((len(m), 4))
    r = np.arange(len(m))
    for a in range(3):
        i = r[k == a]
        b, d = (a + 1) % 3, (a + 2) % 3
        q[i, a] = 1 - t[i] + 2 * m[i, a, a]
        q[i, b] = m[i, b, a] + m[i, a, b]
        q[i, d] = m[i, d, a] + m[i, a, d]
        q[i, 3] = m[i, d, b] - m[i, b, d]
    i = r[k == 3]
    q[i, 0] = m[i, 2, 1] - m[i, 1, 2]
    q[i, 1] = m[i, 0, 2] - m[i, 2, 0]
    q[i, 2] = m[i, 1, 0] - m[i, 0, 1]
    q[i, 3] = 1 + t[i]
    return (q / np.linalg.norm(q, axis=1, keepdims=True)).reshape(s + (4,))


class Glb:
    def __init__(s):
        s.j = dict(asset=dict(version='2.0', generator='figure'), accessors=[], bufferViews=[], nodes=[], scene=0)
        s.b = bytearray()
        s.textures = {}

    def view(s, raw, target=None):
        while len(s.b) % 4:
            s.b.append(0)
        v = dict(buffer=0, byteOffset=len(s.b), byteLength=len(raw))
        s.b += raw
        if target:
            v['target'] = target
        s.j['bufferViews'].append(v)
        return len(s.j['bufferViews']) - 1

    def data(s, a, kind, target=None, norm=False, box=False):
        a = np.ascontiguousarray(a)
        t = {'f4': 5126, 'u4': 5125, 'u2': 5123, 'i2': 5122, 'u1': 5121}[a.dtype.str[1:]]
        r = dict(bufferView=s.view(a.tobytes(), target), componentType=t, count=len(a), type=kind)
        if norm:
            r['normalized'] = True
        if box:
            r['min'] = np.atleast_1d(a.min(0)).tolist()
            r['max'] = np.atleast_1d(a.max(0)).tolist()
        s.j['accessors'].append(r)
        return len(s.j['accessors']) - 1

    def save(s, path):
        while len(s.b) % 4:
            s.b.append(0)
        s.j['buffers'] = [dict(byteLength=len(s.b))]
        j = json.dumps(s.j, separators=(',', ':')).encode()
        j += b' ' * (-len(j) % 4)
        with open(path, 'wb') as f:
            f.write(
                struct.pack('<III', 0x46546C67, 2, 28 + len(j) + len(s.b))
                + struct.pack('<II', len(j), 0x4E4F534A)
                + j
                + struct.pack('<II', len(s.b), 0x004E4942)
                + s.b
            )


def add_skeleton(g, bones, place, frame, parent, yaw):
    """Nodes: bones 0..n-1, then the mesh and the armature with both, rotated by `yaw` degrees."""
    n = len(bones)
    for i, b in enumerate(bones):
        p = parent[i]
        m = frame[i] if p < 0 else frame[p].T @ frame[i]
        t = place[i] if p < 0 else frame[p].T @ (place[i] - place[p])
        node = dict(name=b, translation=[round(float(x), 6) for x in t])
        q = quat(m)
        if abs(q[3]) < 0.9999999:
            node['rotation'] = [float(x) for x in q]
        c = [k for k in range(n) if parent[k] == i]
        if c:
            node['children'] = c
        g.j['nodes'].append(node)
    armature = dict(name='Armature', children=[0, n])
    if yaw:
        armature['rotation'] = [0, float(np.sin(np.radians(yaw / 2))), 0, float(np.cos(np.radians(yaw / 2)))]
    g.j['nodes'] += [dict(name='Figure', mesh=0, skin=0), armature]
    g.j['scenes'] = [dict(nodes=[n + 1])]
    inv = np.zeros((n, 4, 4))
    inv[:, 3, 3] = 1
    inv[:, :3, :3] = frame.transpose(0, 2, 1)
    inv[:, :3, 3] = -np.einsum('nij,nj->ni', inv[:, :3, :3], place)
    matrices = g.data(inv.transpose(0, 2, 1).astype('f4').reshape(n, 16), 'MAT4')
    g.j['skins'] = [dict(joints=list(range(n)), skeleton=0, inverseBindMatrices=matrices)]


def add_gun_anchor(g, hand, turn, place):
    """Where the artists' tool shows the revolver."""
    nodes = g.j['nodes']
    nodes[hand].setdefault('children', []).append(len(nodes))
    nodes.append(dict(name='TableArenaGunPreview', translation=place, rotation=turn))


def add_texture(g, picture, wrap):
    if (picture, wrap) in g.textures:
        return dict(index=g.textures[picture, wrap])
    mime = 'image/png' if picture[:4] == b'\x89PNG' else 'image/jpeg'
    for key in ('images', 'samplers', 'textures'):
        g.j.setdefault(key, [])
    g.j['images'].append(dict(bufferView=g.view(picture), mimeType=mime))
    g.j['samplers'].append(dict(magFilter=9729, minFilter=9987, wrapS=wrap, wrapT=wrap))
    g.j['textures'].append(dict(source=len(g.j['images']) - 1, sampler=len(g.j['samplers']) - 1))
    g.textures[picture, wrap] = len(g.j['textures']) - 1
    return dict(index=g.textures[picture, wrap])


def add_surfaces(g, surfaces, attributes):
    """Primitives with the same triangles share one index accessor, by which the game finds the pairs."""
    lists = {}
    g.j['meshes'] = [dict(name='Figure', primitives=[])]
    g.j['materials'] = []
    for number, s in enumerate(surfaces):
        if id(s.triangles) not in lists:
            lists[id(s.triangles)] = g.data(s.triangles.astype('u2').ravel(), 'SCALAR', 34963)
        shine = dict(baseColorTexture=add_texture(g, s.picture, s.wrap), metallicFactor=0, roughnessFactor=s.roughness)
        if s.colour != (1, 1, 1):
            shine['baseColorFactor'] = [*s.colour, 1]
        material = dict(name=f'vinyl{number or ""}', pbrMetallicRoughness=shine)
        if s.glow:
            material |= dict(emissiveTexture=add_texture(g, s.glow, s.wrap), emissiveFactor=s.colour)
        if s.clear:
            material['alphaMode'] = 'BLEND'
        if s.extras:
            material['extras'] = s.extras
        g.j['materials'].append(material)
        primitive = dict(attributes=attributes, indices=lists[id(s.triangles)], material=number)
        g.j['meshes'][0]['primitives'].append(primitive)


def add_clip(g, name, times, rotations, pelvis):
    """Rotations (frames, bones, 3, 3) are local. Bones without movement get two keyframes only."""
    full = g.data(times.astype('f4'), 'SCALAR', box=True)
    ends = g.data(times[[0, -1]].astype('f4'), 'SCALAR', box=True)
    q = quat(rotations)
    for k in range(1, len(q)):
        q[k] *= np.where((q[k] * q[k - 1]).sum(-1, keepdims=True) < 0, -1, 1)
    clip = dict(name=name, channels=[], samplers=[])

    def channel(node, path, times, values):
        clip['samplers'].append(dict(input=times, output=values, interpolation='LINEAR'))
        clip['channels'].append(dict(sampler=len(clip['samplers']) - 1, target=dict(node=node, path=path)))

    for i in range(1, q.shape[1]):
        rests = np.abs(q[:, i] - q[:1, i]).max() < 2e-4
        values = np.round((q[[0, -1], i] if rests else q[:, i]) * 32767).astype('i2')
        channel(i, 'rotation', ends if rests else full, g.data(values, 'VEC4', norm=True))
    channel(1, 'translation', full, g.data(pelvis.astype('f4'), 'VEC3'))
    g.j.setdefault('animations', []).append(clip)


def write(path, skeleton, points, normals, uv, joints, weights, surfaces, clips=(), gun=None):
    """skeleton: names, positions, axes, parents, yaw. clips: name, times, rotations, pelvis positions. gun: bone index,
    rotation and position of the revolver's anchor."""
    g = Glb()
    add_skeleton(g, *skeleton)
    w = np.floor(weights * 255 + 0.5).astype(int)
    w[np.arange(len(w)), weights.argmax(1)] += 255 - w.sum(1)  # bytes that add up to 255
    attributes = dict(
        POSITION=g.data(points.astype('f4'), 'VEC3', 34962, box=True),
        NORMAL=g.data(normals.astype('f4'), 'VEC3', 34962),
        TEXCOORD_0=g.data(np.round(np.clip(uv, 0, 1) * 65535).astype('u2'), 'VEC2', 34962, True),
        JOINTS_0=g.data(joints.astype('u1'), 'VEC4', 34962),
        WEIGHTS_0=g.data(w.astype('u1'), 'VEC4', 34962, True),
    )
    add_surfaces(g, surfaces, attributes)
    for clip in clips:
        add_clip(g, *clip)
    if gun:
        add_gun_anchor(g, *gun)
    g.save(path)
