"""Renders the people's shop pictures from their finished models, in the shop's pose: a bust on a plinth for the small
picture, and the whole figure.
blender -b -P art/run.py -- character/portrait.py MODELS OUT [name ...]
"""

import json
import os
import struct
import tempfile

import bpy
import numpy as np
from studio import materials, meshes, scene
from studio.shapes import torus

TYPES = {5121: 'u1', 5122: 'i2', 5123: 'u2', 5125: 'u4', 5126: 'f4'}
WIDTHS = {'SCALAR': 1, 'VEC2': 2, 'VEC3': 3, 'VEC4': 4, 'MAT4': 16}
WAIST = 0.73
"""Where a bust ends: its hands rest on the plinth."""


class Model:
    def __init__(self, path):
        with open(path, 'rb') as file:
            raw = file.read()
        end = 20 + struct.unpack('<I', raw[12:16])[0]
        self.json, self.binary = json.loads(raw[20:end]), raw[end + 8 :]

    def view(self, index):
        view = self.json['bufferViews'][index]
        return self.binary[view['byteOffset'] :][: view['byteLength']]

    def read(self, index):
        accessor = self.json['accessors'][index]
        kind = TYPES[accessor['componentType']]
        values = np.frombuffer(self.view(accessor['bufferView']), kind).astype(float)
        if accessor.get('normalized'):
            values /= np.iinfo(kind).max
        return values.reshape(accessor['count'], WIDTHS[accessor['type']])

    def picture(self, texture):
        source = self.json['textures'][texture['index']]['source']
        with tempfile.NamedTemporaryFile(suffix='.picture', delete=False, dir=scene.SCRATCH) as file:
            file.write(self.view(self.json['images'][source]['bufferView']))
        image = bpy.data.images.load(file.name)
        image.alpha_mode = 'CHANNEL_PACKED'
        return image


def matrix(place, turn):
    x, y, z, w = np.array(turn) / np.linalg.norm(turn)
    m = np.eye(4)
    m[:3, :3] = [
        [1 - 2 * (y * y + z * z), 2 * (x * y - z * w), 2 * (x * z + y * w)],
        [2 * (x * y + z * w), 1 - 2 * (x * x + z * z), 2 * (y * z - x * w)],
        [2 * (x * z - y * w), 2 * (y * z + x * w), 1 - 2 * (x * x + y * y)],
    ]
    m[:3, 3] = place
    return m


def first_pose(model, clip):
    """Rotation of every bone at the clip's start; all models have the same bones in the same order."""
    animation = next(a for a in model.json['animations'] if a['name'] == clip)
    return {
        c['target']['node']: model.read(animation['samplers'][c['sampler']]['output'])[0]
        for c in animation['channels']
        if c['target']['path'] == 'rotation'
    }


def posed(model, turns):
    """Skinned points and normals."""
    nodes, skin = model.json['nodes'], model.json['skins'][0]
    world = {}

    def visit(index, above):
        node = nodes[index]
        turn = turns.get(index, node.get('rotation', (0, 0, 0, 1)))
        world[index] = above @ matrix(node.get('translation', (0, 0, 0)), turn)
        for child in node.get('children', ()):
            visit(child, world[index])

    visit(skin['skeleton'], np.eye(4))
    inverse = model.read(skin['inverseBindMatrices']).reshape(-1, 4, 4).transpose(0, 2, 1)
    bones = np.stack([world[j] for j in skin['joints']]) @ inverse
    a = {key: model.read(i) for key, i in model.json['meshes'][0]['primitives'][0]['attributes'].items()}
    blend = (bones[a['JOINTS_0'].astype(int)] * a['WEIGHTS_0'][:, :, None, None]).sum(1)
    points = np.einsum('nij,nj->ni', blend[:, :3, :3], a['POSITION']) + blend[:, :3, 3]
    return points, np.einsum('nij,nj->ni', blend[:, :3, :3], a['NORMAL']), a['TEXCOORD_0']


def upright(v):
    """glTF has y up, Blender has z up."""
    return np.stack([v[:, 0], -v[:, 2], v[:, 1]], 1)


def corner_normals(places, normals, triangles):
    """In deep folds the skinned normals may point into the body, which would be rendered black."""
    corners = places[triangles]
    flat = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
    flat = (flat / np.maximum(np.linalg.norm(flat, axis=1, keepdims=True), 1e-12))[:, None]
    own = normals[triangles]
    away = (own * flat).sum(2, keepdims=True) < 0.2
    return np.where(away, flat, own)


def skin_material(model, description, inner=None):
    """Satin vinyl with the model's own texture. `inner` is visible through the gaps of a bandage."""
    material = materials.toy('#ffffff', paint=True, rough=0.42, coat=0.22, glow=0.07)
    tree = material.node_tree
    old = next(n for n in tree.nodes if n.bl_idname == 'ShaderNodeVertexColor')

    def texture(reference, layer):
        node = tree.nodes.new('ShaderNodeTexImage')
        node.image = model.picture(reference)
        place = tree.nodes.new('ShaderNodeUVMap')
        place.uv_map = layer
        tree.links.new(place.outputs[0], node.inputs[0])
        return node

    shine = description['pbrMetallicRoughness']
    seen_from_front = 'nuvaroCameraFacingTextures' in description.get('extras', {})
    colour = texture(shine['baseColorTexture'], 'front' if seen_from_front else 'own')
    result = colour.outputs['Color']
    if inner:
        depth = texture(inner['pbrMetallicRoughness']['baseColorTexture'], 'front')
        result = materials.mix(tree, colour.outputs['Alpha'], depth.outputs['Color'], result)
    for link in list(old.outputs['Color'].links):
        tree.links.new(result, link.to_socket)
    if 'emissiveTexture' in description:
        surface = tree.nodes['Principled BSDF']
        tree.links.new(texture(description['emissiveTexture'], 'own').outputs['Color'], surface.inputs['Emission'])
    return material


def add_figure(model, turns, floor=0.0):
    """Without what is below the floor."""
    points, normals, uv = posed(model, turns)
    places, normals = upright(points), upright(normals)
    middle, high = (points.min(0) + points.max(0)) / 2, np.ptp(points[:, 1])
    front = 0.5 + (points - middle)[:, :2] / high * 0.9
    primitives, materials = model.json['meshes'][0]['primitives'], model.json['materials']
    inner = None
    for primitive in primitives:
        description = materials[primitive['material']]
        role = description.get('extras', {}).get('nuvaroGalaxyProjection')
        if role == 'body':
            inner = description
            continue
        triangles = model.read(primitive['indices']).astype(int).reshape(-1, 3)
        triangles = triangles[(places[triangles][..., 2] > floor).any(1)]
        mesh = bpy.data.meshes.new('figure')
        mesh.from_pydata(places.tolist(), [], triangles.tolist())
        for name, values in (('own', uv * (1, -1) + (0, 1)), ('front', front)):
            mesh.uv_layers.new(name=name).data.foreach_set('uv', values[triangles.ravel()].ravel())
        mesh.polygons.foreach_set('use_smooth', [True] * len(mesh.polygons))
        mesh.use_auto_smooth = True
        mesh.normals_split_custom_set(corner_normals(places, normals, triangles).reshape(-1, 3).tolist())
        mesh.materials.append(skin_material(model, description, inner if role == 'bandage' else None))
        bpy.context.scene.collection.objects.link(bpy.data.objects.new('figure', mesh))


def plinth(radius, top):
    """Lapis blue with golden edges, its upper side at this height."""
    blue = materials.toy('#4f7df0', '#2a3fa8', rough=0.3, coat=0.6)
    meshes.turned([(0, -0.1), (radius, -0.1), (radius * 0.94, 0), (0, 0)], 0.02, material=blue, at=(0, 0, top))
    for height, wide in ((-0.096, 1), (-0.008, 0.94)):
        edge = meshes.mesh(torus(radius * wide, 0.015), 'edge', cells=160, material=materials.gold())
        edge.location = (0, 0, top + height)


def bust(model, turns, path):
    scene.begin(80)
    add_figure(model, turns, WAIST)
    plinth(0.34, WAIST)
    scene.lights(center=(0, 0, 1.3), radius=0.55)
    scene.camera(pitch=4, yaw=14, lens=100, look=(0, 0, 1.162), scale=1.22)
    scene.shoot(path, 256)


def whole(model, turns, path):
    scene.begin(80)
    add_figure(model, turns)
    plinth(0.38, 0)
    scene.lights(center=(0, 0, 0.9), radius=0.9)
    scene.camera(pitch=4, yaw=14, lens=100, look=(0, 0, 0.84), scale=2.1)
    scene.shoot(path, 640)


def main(folder, out, *names):
    turns = first_pose(Model(f'{folder}/player.glb'), 'ShopPreview')
    for file in sorted(os.listdir(folder)):
        name = file.removesuffix('.glb')
        if not file.endswith('.glb') or (names and name not in names):
            continue
        model = Model(f'{folder}/{file}')
        bust(model, turns, f'{out}/{name}.png')
        whole(model, turns, f'{out}/{name}-whole.png')
