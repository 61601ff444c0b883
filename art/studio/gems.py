"""Cut gems with flat, sparkling faces."""

import math

import bmesh
import bpy
from studio import materials
from studio.objects import add_object, edited

CYAN, VIOLET = ('#86f7ff', '#2fd3fb', '#1f9ff2'), ('#e0bbff', '#b27bff', '#8148e0')


def facets(points, edge, colours):
    """Convex hull of the points with flat faces and soft edges; the materials alternate around it, which makes it
    sparkle."""
    data = bpy.data.meshes.new('facets')
    with edited(data) as shape:
        for point in points:
            shape.verts.new(point)
        bmesh.ops.convex_hull(shape, input=shape.verts)
        bmesh.ops.dissolve_limit(shape, angle_limit=0.03, verts=shape.verts, edges=shape.edges)
        bmesh.ops.bevel(
            shape, geom=shape.edges[:], offset=edge, segments=3, profile=0.6, affect='EDGES', clamp_overlap=True
        )
        bmesh.ops.recalc_face_normals(shape, faces=shape.faces)
        for face in shape.faces:
            x, y, z = face.normal
            side = round(math.atan2(y, x) / math.pi * 8) + (z > 0)
            face.material_index = 0 if z > 0.9 else side % len(colours)
    for material in colours:
        data.materials.append(material)
    return add_object(data, 'facets')


def brilliant(radius, colours, flat=1.0):
    """A cut gem with its point down and its flat top up."""

    def ring(radius, z, count, phase=0):
        angles = [2 * math.pi * (i + phase) / count for i in range(count)]
        return [(radius * math.cos(angle), flat * radius * math.sin(angle), z) for angle in angles]

    shining = [materials.toy(colour, colour, rough=0.1, coat=1, glow=0.5, emit=0.15) for colour in colours]
    table, girdle = ring(radius * 0.58, radius * 0.50, 8, 0.5), ring(radius, radius * 0.12, 8)
    return facets(table + girdle + ring(radius * 0.05, -radius * 0.95, 4), radius * 0.035, shining)
