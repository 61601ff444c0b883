"""Writes GLB models of satin vinyl toys, coloured by vertex, and of painted surfaces."""

from dataclasses import dataclass

import numpy as np
from character.paint import shade
from studio import model_file, solids, surface_nets
from studio.materials import deeper, linear
from studio.patterns import blend, smooth_step


@dataclass
class Part:
    """`shape` is a signed distance function; the part lies between the corners `low` and `high`."""

    shape: object
    low: tuple
    high: tuple
    colour: str
    step: float
    """Distance between the points of the mesh."""


@dataclass
class Surface:
    points: np.ndarray
    normals: np.ndarray
    triangles: np.ndarray
    colours: np.ndarray | None = None
    """Linear, one for each point."""
    places: np.ndarray | None = None
    """Texture coordinates; the first row of the picture is at 0."""
    picture: bytes | None = None
    glow: str | None = None
    is_lit_already: bool = False
    """The picture contains the light."""
    roughness: float = 0.36
    material: str = 'vinyl'


def surface(part):
    distance = lambda points: part.shape(points.astype(np.float32)).astype(float)
    points, squares = surface_nets.sampled_net(distance, part.low, part.high, part.step)
    normals = lambda: solids.normals(distance, points, part.step * 0.3)
    for _ in range(3):
        points = points - normals() * np.clip(distance(points), -part.step, part.step)[:, None] * 0.9
    return points, normals(), squares


def hidden(part, parts, points):
    """Points so deep inside other parts that nobody sees them."""
    inside = np.zeros(len(points), bool)
    for other in parts:
        if other is not part:
            inside |= other.shape(points.astype(np.float32)) < -part.step
    return inside


def toy(parts, place, up, reach):
    """The surfaces of all parts. `place` maps points and directions from the parts' axes to the model's (3 x 3, then an
    offset); `up` is the direction in which colours get lighter; contact shadows reach as far as `reach`."""
    solid = lambda points: np.min([part.shape(points.astype(np.float32)) for part in parts], axis=0)
    turn, offset = place
    points, normals, colours, triangles = [], [], [], []
    count = 0
    for part in parts:
        own, facing, squares = surface(part)
        squares = squares[~hidden(part, parts, own)[squares].all(1)]
        used, squares = np.unique(squares, return_inverse=True)
        squares = squares.reshape(-1, 4)
        own, facing = own[used], facing[used]
        height = own @ np.asarray(up, float)
        top = linear(part.colour)
        lit = smooth_step(height.min(), height.min() + 0.7 * np.ptp(height), height)
        colour = blend(deeper(top), top, 0.45 + 0.55 * lit)
        open_air = shade(solid, own + facing * reach * 0.02, facing, reach)[:, None]
        # Keeps shadows warm and saturated.
        colours.append(colour * (0.45 + 0.55 * open_air) ** np.array([0.85, 1.05, 1.0]))
        points.append(own @ turn + offset)
        normals.append(facing @ turn)
        triangles.append(np.concatenate([squares[:, [0, 1, 2]], squares[:, [0, 2, 3]]]) + count)
        count += len(own)
    return Surface(*map(np.concatenate, (points, normals, triangles)), colours=np.concatenate(colours))


def write(path, surfaces):
    """One node for each surface, by its name."""
    glb = model_file.Glb()
    glb.j['asset']['generator'] = 'toy model'
    glb.j |= dict(scenes=[dict(nodes=list(range(len(surfaces))))], meshes=[], materials=[])
    for number, (name, surface) in enumerate(surfaces.items()):
        attributes = dict(
            POSITION=glb.data(surface.points.astype('f4'), 'VEC3', 34962, box=True),
            NORMAL=glb.data(surface.normals.astype('f4'), 'VEC3', 34962),
        )
        vinyl = dict(metallicFactor=0, roughnessFactor=surface.roughness)
        material = dict(name=surface.material, pbrMetallicRoughness=vinyl)
        if surface.colours is not None:
            opaque = np.concatenate([surface.colours, np.ones((len(surface.colours), 1))], 1)
            colours = np.round(np.clip(opaque, 0, 1) * 65535).astype('u2')
            attributes['COLOR_0'] = glb.data(colours, 'VEC4', 34962, norm=True)
        if surface.picture:
            attributes['TEXCOORD_0'] = glb.data(surface.places.astype('f4'), 'VEC2', 34962)
            vinyl['baseColorTexture'] = model_file.add_texture(glb, surface.picture, model_file.CLAMP)
        if surface.glow:
            material['emissiveFactor'] = [float(part) for part in linear(surface.glow)]
        if surface.is_lit_already:
            material['extensions'] = dict(KHR_materials_unlit={})
            glb.j['extensionsUsed'] = ['KHR_materials_unlit']
        indices = glb.data(surface.triangles.astype('u2').ravel(), 'SCALAR', 34963)
        glb.j['nodes'].append(dict(name=name, mesh=number))
        primitive = dict(attributes=attributes, indices=indices, material=number)
        glb.j['meshes'].append(dict(name=name, primitives=[primitive]))
        glb.j['materials'].append(material)
        low, high = surface.points.min(0).round(4), surface.points.max(0).round(4)
        print(f'{name}: {len(surface.triangles)} triangles, box {low} to {high}')
    glb.save(path)
