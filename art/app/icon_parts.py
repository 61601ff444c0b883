"""Thick, simple parts for icons: slabs and rods in a few strong colours."""

from studio import materials
from studio.meshes import mesh
from studio.objects import place
from studio.outlines import arc
from studio.shapes import prism, tube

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
    return materials.gold() if name == 'gold' else materials.toy(*PAINT[name], rough=0.28, coat=0.6, glow=0.32)


def slab(outline, depth, colour, y=0.0, edge=0.06, at=(0, 0), turn=0):
    """Extrudes an outline in x and z, centred at depth y."""
    made = mesh(prism(outline, depth, edge).turn(90), 'slab', cells=110, material=paint(colour))
    return place(made, at[0], y, at[1], (0, turn, 0))


def solid(shape, colour, cells=110):
    return mesh(shape, 'solid', cells=cells, material=paint(colour))


def rod(path, radius, colour, fillet=0.0):
    return solid(tube(path, radius, fillet), colour)


def bow(radius, start, end, at=(0, 0)):
    """Path of a rod along a circle in x and z, from one angle to the other."""
    return [(x, 0.0, z) for x, z in arc(at, (radius, radius), start, end, 26)]
