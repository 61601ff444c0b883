"""Blender objects: creates them from points and transforms finished parts as a group."""

import math
from contextlib import contextmanager

import bmesh
import bpy
import numpy as np
from mathutils import Euler, Matrix


def add_object(data, name, material=None):
    made = bpy.data.objects.new(name, data)
    bpy.context.scene.collection.objects.link(made)
    if material:
        data.materials.append(material)
    return made


def duplicate(part):
    """Another object with the same mesh data, which needs no extra memory."""
    return add_object(part.data, part.name)


# ---------------------------------------------------------------- placing
def group(build, *args, **options):
    """Runs a builder and returns the objects that it added."""
    before = set(bpy.data.objects)
    build(*args, **options)
    return set(bpy.data.objects) - before


def pose(objects, x=0, y=0, z=0, turn=0, scale=1):
    """Scales, rotates around the origin, then translates. `turn` in degrees: around z, or around x, y and z."""
    if hasattr(turn, '__len__'):
        rotation = Euler([math.radians(angle) for angle in turn]).to_matrix().to_4x4()
    else:
        rotation = Matrix.Rotation(math.radians(turn), 4, 'Z')
    size = Matrix.Diagonal((*scale, 1)) if hasattr(scale, '__len__') else Matrix.Scale(scale, 4)
    move = Matrix.Translation((x, y, z)) @ rotation @ size
    for part in objects:
        part.matrix_world = move @ part.matrix_world
    return objects


def place(part, x=0, y=0, z=0, turn=0, scale=1):
    """The same for a single object."""
    pose([part], x, y, z, turn, scale)
    return part


# ---------------------------------------------------------------- mesh data
def mesh_data(name, points, squares):
    data = bpy.data.meshes.new(name)
    data.vertices.add(len(points))
    data.vertices.foreach_set('co', points.ravel())
    data.loops.add(squares.size)
    data.loops.foreach_set('vertex_index', squares.ravel().astype(np.int32))
    data.polygons.add(len(squares))
    data.polygons.foreach_set('loop_start', np.arange(0, squares.size, 4, dtype=np.int32))
    data.polygons.foreach_set('loop_total', np.full(len(squares), 4, np.int32))
    data.polygons.foreach_set('use_smooth', np.ones(len(squares), bool))
    data.update(calc_edges=True)
    return data


def add_colours(data, colours):
    """One colour for each point, read by materials with paint=True."""
    layer = data.color_attributes.new('Col', 'FLOAT_COLOR', 'POINT')
    opaque = np.concatenate([colours, np.ones((len(colours), 1))], 1)
    layer.data.foreach_set('color', opaque.astype(np.float32).ravel())


@contextmanager
def edited(data):
    """The mesh as a bmesh; written back with its faces looking outward."""
    shape = bmesh.new()
    shape.from_mesh(data)
    yield shape
    bmesh.ops.recalc_face_normals(shape, faces=shape.faces)
    shape.to_mesh(data)
    shape.free()


def smooth(data, angle):
    """Smooth shading, except for edges sharper than the angle."""
    data.polygons.foreach_set('use_smooth', [True] * len(data.polygons))
    data.use_auto_smooth = True
    data.auto_smooth_angle = math.radians(angle)
    return data
