"""Blender objects from shapes, lathed outlines, boxes, plates and height fields."""

import math

import bmesh
import bpy
import numpy as np
from studio.objects import add_colours, add_object, edited, mesh_data, smooth
from studio.outlines import both_sides
from studio.surface_nets import surface_net

BLOCK = 8  # cells; whole blocks far from the surface are not sampled


def mesh(shape, name='part', cells=120, bound=3.0, material=None, paint=None):
    """`cells` along the longest side; the extent is determined automatically, starting inside +-bound. paint: points ->
    colours, for materials with paint=True."""
    low, high = extent(shape, bound, name)
    cell = float(max(high - low)) / cells
    values, low = sampled(shape, low, high, cell)
    points, squares = surface_net(values)
    points = (low + points * cell).astype(np.float32)

    def outward(points):
        reach = np.eye(3, dtype=np.float32) * (cell * 0.5)
        slope = np.stack([shape(points + axis) - shape(points - axis) for axis in reach], 1)
        return slope / np.maximum(np.linalg.norm(slope, axis=1, keepdims=True), 1e-9)

    normals = outward(points)
    for _ in range(2):
        points = (points - normals * np.clip(shape(points), -cell * 0.5, cell * 0.5)[:, None]).astype(np.float32)
    data = mesh_data(name, points, squares)
    data.validate()
    data.use_auto_smooth = True
    data.auto_smooth_angle = math.pi
    data.normals_split_custom_set_from_vertices(evened(outward(points), squares).astype(float))
    if paint:
        add_colours(data, paint(points))
    return add_object(data, name, material)


def extent(shape, bound, name):
    """Two corners of a close bounding box of the shape."""
    while True:
        axis = np.linspace(-bound, bound, 56, dtype=np.float32)
        step = axis[1] - axis[0]
        grid = np.stack(np.meshgrid(axis, axis, axis, indexing='ij'), -1).reshape(-1, 3)
        near = grid[shape(grid) < step * 0.95]
        if len(near) and np.abs(near).max() > bound - step and bound < 100:
            bound *= 2
            continue  # the shape reaches the edge: enlarge the box
        break
    if not len(near):
        raise ValueError('nothing inside the bound: ' + name)
    low, high = near.min(0) - step, near.max(0) + step
    for _ in range(2):
        axes = [np.linspace(low[i], high[i], 40, dtype=np.float32) for i in range(3)]
        step = max((high - low) / 39)
        grid = np.stack(np.meshgrid(*axes, indexing='ij'), -1).reshape(-1, 3)
        near = grid[shape(grid) < step * 0.95]
        low, high = np.maximum(low, near.min(0) - step), np.minimum(high, near.max(0) + step)
    return low, high


def sampled(shape, low, high, cell):
    """Distances on a grid, exact only near the surface; and the grid's first corner."""
    blocks = np.ceil((high - low) / (cell * BLOCK)).astype(int) + 1
    low = (low + high) / 2 - blocks * BLOCK * cell / 2
    block = np.stack(np.meshgrid(*[np.arange(count) for count in blocks], indexing='ij'), -1).reshape(-1, 3)
    middle = shape((low + (block * BLOCK + (BLOCK - 1) / 2) * cell).astype(np.float32))
    values = middle.reshape(blocks).repeat(BLOCK, 0).repeat(BLOCK, 1).repeat(BLOCK, 2).astype(np.float32)
    near = block[np.abs(middle) < cell * BLOCK * 1.35]
    inner = np.stack(np.meshgrid(*[np.arange(BLOCK)] * 3, indexing='ij'), -1).reshape(-1, 3)
    for first in range(0, len(near), 1500):
        index = (near[first : first + 1500, None] * BLOCK + inner[None]).reshape(-1, 3)
        values[tuple(index.T)] = shape((low + index * cell).astype(np.float32))
    return values, low


def evened(normals, squares):
    """Blurs the normals a little, which hides the facets of outlines."""
    for _ in range(2):
        middle = normals[squares].mean(1)
        total = normals * 0.5
        for corner in range(4):
            np.add.at(total, squares[:, corner], middle)
        normals = total / np.maximum(np.linalg.norm(total, axis=1, keepdims=True), 1e-9)
    return normals


def height_field(height, left, right, near, far, step, material=None, name='land'):
    """height(x, y) -> (heights, colours)."""
    columns, rows = int((right - left) / step), int((far - near) / step)
    x, y = (axis.ravel() for axis in np.meshgrid(np.linspace(left, right, columns), np.linspace(near, far, rows)))
    z, colours = height(x, y)
    number = np.arange(columns * rows).reshape(rows, columns)
    squares = np.stack([number[:-1, :-1], number[:-1, 1:], number[1:, 1:], number[1:, :-1]], -1).reshape(-1, 4)
    data = mesh_data(name, np.stack([x, y, z], 1).astype(np.float32), squares)
    add_colours(data, colours)
    return add_object(data, name, material)


def turned(profile, edge=0.03, segments=72, name='turned', material=None, at=(0, 0, 0)):
    """(radius, z) points rotated around the z axis, corners rounded by `edge`."""
    right = [point for point in both_sides(profile, edge) if point[0] >= -1e-6]
    start = min(range(len(right)), key=lambda i: (right[i][0] > 1e-5, right[i][1]))
    right = right[start:] + right[:start]
    if right[0][0] > 1e-5:
        right = [(0, right[0][1])] + right
    if right[-1][0] > 1e-5:
        right.append((0, right[-1][1]))
    points, faces = [], []
    for radius, z in right:
        for i in range(segments):
            angle = 2 * math.pi * i / segments
            points.append((max(radius, 0) * math.cos(angle), max(radius, 0) * math.sin(angle), z))
    for row in range(len(right) - 1):
        for i in range(segments):
            below, above, after = row * segments, (row + 1) * segments, (i + 1) % segments
            faces.append((below + i, below + after, above + after, above + i))
    data = bpy.data.meshes.new(name)
    data.from_pydata(points, [], faces)
    with edited(data) as shape:
        bmesh.ops.remove_doubles(shape, verts=shape.verts, dist=1e-5)
    made = add_object(smooth(data, 50), name, material)
    made.location = at
    return made


def rounded_box(x, y, z, edge=0.05, material=None, name='box'):
    """For walls, steps, bars. Faster than mesh(box(...)) and exact at any length."""
    half = (x / 2, y / 2, z / 2)
    points = [(a * half[0], b * half[1], c * half[2]) for a in (-1, 1) for b in (-1, 1) for c in (-1, 1)]
    data = bpy.data.meshes.new(name)
    data.from_pydata(points, [], [(0, 1, 3, 2), (4, 6, 7, 5), (0, 4, 5, 1), (2, 3, 7, 6), (0, 2, 6, 4), (1, 5, 7, 3)])
    with edited(data) as shape:
        edge = min(edge, min(half) * 0.98)
        bmesh.ops.bevel(
            shape, geom=shape.edges[:], offset=edge, segments=5, profile=0.5, affect='EDGES', clamp_overlap=True
        )
    return add_object(smooth(data, 40), name, material)


def plate(outline, thickness, edge=0.02, material=None, name='plate'):
    """Outline in x and y, from z = -thickness / 2 to thickness / 2, with rounded edges. Exact at any size, whereas
    meshing a thin shape gives wavy edges."""
    data = bpy.data.meshes.new(name)
    with edited(data) as shape:
        low = [shape.verts.new((x, y, -thickness / 2)) for x, y in outline]
        high = [shape.verts.new((x, y, thickness / 2)) for x, y in outline]
        faces = [shape.faces.new(low[::-1]), shape.faces.new(high)]
        for i in range(len(outline)):
            shape.faces.new((low[i - 1], low[i], high[i], high[i - 1]))
        rims = [edge for face in faces for edge in face.edges]
        edge = min(edge, thickness * 0.49)
        bmesh.ops.bevel(shape, geom=rims, offset=edge, segments=4, profile=0.5, affect='EDGES')
    return add_object(smooth(data, 40), name, material)
