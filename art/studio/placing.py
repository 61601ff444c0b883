"""Flat plates, and moving finished parts about as one group."""

import math
import bmesh
import bpy
from mathutils import Euler, Matrix
from studio.shapes import add


def group(build, *args, **options):
    """Runs a builder and returns the objects that it added."""
    before = set(bpy.data.objects)
    build(*args, **options)
    return set(bpy.data.objects) - before


def pose(objects, x=0, y=0, z=0, r=(0, 0, 0), s=1):
    """Scales by s, turns by r (degrees, XYZ) about the origin, then shifts."""
    turn = Euler([math.radians(a) for a in r]).to_matrix().to_4x4()
    scale = Matrix.Diagonal((*s, 1)) if hasattr(s, '__len__') else Matrix.Scale(s, 4)
    move = Matrix.Translation((x, y, z)) @ turn @ scale
    for part in objects:
        part.matrix_world = move @ part.matrix_world
    return objects


def place(part, x=0, y=0, z=0, r=(0, 0, 0), s=1):
    """The same for a single object."""
    pose([part], x, y, z, r, s)
    return part


def plate(outline, thickness, edge=0.02, mat=None, name='plate'):
    """Outline in x,y as a plate from z = -thickness / 2 to thickness / 2 with rounded rims.
    Exact at any size, where meshing a thin soft solid gives wavy edges."""
    mesh = bpy.data.meshes.new(name)
    shape = bmesh.new()
    low = [shape.verts.new((x, y, -thickness / 2)) for x, y in outline]
    high = [shape.verts.new((x, y, thickness / 2)) for x, y in outline]
    faces = [shape.faces.new(low[::-1]), shape.faces.new(high)]
    for i in range(len(outline)):
        shape.faces.new((low[i - 1], low[i], high[i], high[i - 1]))
    rims = [e for f in faces for e in f.edges]
    bmesh.ops.bevel(shape, geom=rims, offset=min(edge, thickness * 0.49), segments=4, profile=0.5, affect='EDGES')
    bmesh.ops.recalc_face_normals(shape, faces=shape.faces)
    shape.to_mesh(mesh)
    shape.free()
    mesh.polygons.foreach_set('use_smooth', [True] * len(mesh.polygons))
    mesh.use_auto_smooth = True
    mesh.auto_smooth_angle = math.radians(40)
    return add(mesh, name, mat)
