"""Writes GLB models of satin vinyl toys: one node, coloured by vertex, without textures."""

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


def write(path, name, parts, place, up, reach):
    """`place` maps points and directions from the parts' axes to the model's (3 x 3, then an offset); `up` is the
    direction in which colours get lighter; contact shadows reach as far as `reach`."""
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
    glb = model_file.Glb()
    glb.j['asset']['generator'] = 'toy model'
    bytes_of = lambda rows: np.round(np.clip(np.concatenate(rows), 0, 1) * 65535).astype('u2')
    opaque = [np.concatenate([rows, np.ones((len(rows), 1))], 1) for rows in colours]
    attributes = dict(
        POSITION=glb.data(np.concatenate(points).astype('f4'), 'VEC3', 34962, box=True),
        NORMAL=glb.data(np.concatenate(normals).astype('f4'), 'VEC3', 34962),
        COLOR_0=glb.data(bytes_of(opaque), 'VEC4', 34962, norm=True),
    )
    indices = glb.data(np.concatenate(triangles).astype('u2').ravel(), 'SCALAR', 34963)
    vinyl = dict(metallicFactor=0, roughnessFactor=0.36)
    glb.j |= dict(
        scenes=[dict(nodes=[0])],
        nodes=[dict(name=name, mesh=0)],
        meshes=[dict(name=name, primitives=[dict(attributes=attributes, indices=indices, material=0)])],
        materials=[dict(name='vinyl', pbrMetallicRoughness=vinyl)],
    )
    glb.save(path)
    box = np.concatenate(points)
    print(f'{name}: {sum(map(len, triangles))} triangles, box {box.min(0).round(4)} to {box.max(0).round(4)}')
