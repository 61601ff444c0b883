"""Soft shapes: built from simple solids, joined and cut, then converted to a Blender mesh with `meshes.mesh`.
A Shape is a signed distance function: from points (rows of x, y, z) to their distance from the surface. Join with `a
| b` (hard) or `melt(a, b, fillet)` (soft), cut with `a - b` or `carve(a, b, fillet)`, place with .at() and .turn(),
mirror with .mirror().
"""

import math

import numpy as np
from studio import solids
from studio.outlines import both_sides, outline_distance, rounded


class Shape:
    def __init__(self, distance):
        self.distance = distance

    def __call__(self, points):
        return self.distance(points)

    def at(self, x=0, y=0, z=0):
        place = np.array([x, y, z], np.float32)
        return Shape(lambda points: self.distance(points - place))

    def turn(self, x=0, y=0, z=0):
        """Degrees about the x axis, then y, then z."""
        rotation = rotation_matrix(x, y, z)
        return Shape(lambda points: self.distance(points @ rotation))

    def stretch(self, x=1, y=1, z=1):
        factors = np.array([x, y, z], np.float32)
        smallest = min(x, y, z)
        return Shape(lambda points: self.distance(points / factors) * smallest)

    def mirror(self, axis=0):
        """Mirrors the positive side of an axis to its negative side."""

        def distance(points):
            folded = points.copy()
            folded[:, axis] = np.abs(folded[:, axis])
            return self.distance(folded)

        return Shape(distance)

    def ring(self, count, phase=0.0):
        """Copies around the z axis; build the one at +x."""
        step = 2 * math.pi / count

        def distance(points):
            angle = np.arctan2(points[:, 1], points[:, 0]) - phase
            radius = np.hypot(points[:, 0], points[:, 1])
            angle = angle - step * np.round(angle / step)
            return self.distance(
                np.stack([radius * np.cos(angle), radius * np.sin(angle), points[:, 2]], 1).astype(np.float32)
            )

        return Shape(distance)

    def flute(self, count=8, depth=0.1):
        """Ribs around the z axis, as on Persian domes."""

        def distance(points):
            angle = np.arctan2(points[:, 1], points[:, 0])
            width = 1 - depth * (1 - np.sqrt(np.abs(np.cos(angle * count / 2)) + 0.02))
            wider = points.copy()
            wider[:, 0] /= width
            wider[:, 1] /= width
            return self.distance(wider) * (1 - depth)

        return Shape(distance)

    def taper(self, low, high, low_width, high_width):
        """Scales x and y from one width at the height `low` to another at `high`."""

        def distance(points):
            share = np.clip((points[:, 2] - low) / (high - low), 0, 1)
            width = low_width + (high_width - low_width) * share
            wider = points.copy()
            wider[:, 0] /= width
            wider[:, 1] /= width
            return self.distance(wider) * min(low_width, high_width, 1)

        return Shape(distance)

    def grow(self, by):
        return Shape(lambda points: self.distance(points) - by)

    def __or__(self, other):
        return Shape(lambda points: np.minimum(self.distance(points), other.distance(points)))

    def __and__(self, other):
        return Shape(lambda points: np.maximum(self.distance(points), other.distance(points)))

    def __sub__(self, other):
        return Shape(lambda points: np.maximum(self.distance(points), -other.distance(points)))


def rotation_matrix(x, y, z):
    x, y, z = map(math.radians, (x, y, z))
    cos, sin = math.cos, math.sin
    about_x = np.array([[1, 0, 0], [0, cos(x), -sin(x)], [0, sin(x), cos(x)]])
    about_y = np.array([[cos(y), 0, sin(y)], [0, 1, 0], [-sin(y), 0, cos(y)]])
    about_z = np.array([[cos(z), -sin(z), 0], [sin(z), cos(z), 0], [0, 0, 1]])
    return (about_z @ about_y @ about_x).astype(np.float32)


# ---------------------------------------------------------------- joining
def melt(*parts):
    """melt(a, b, c, ..., fillet): smooth union of all shapes, with filled edges."""
    *shapes, fillet = parts

    def distance(points):
        result = shapes[0](points)
        for shape in shapes[1:]:
            result = solids.melt(result, shape(points), fillet)
        return result

    return Shape(distance)


def carve(body, tool, fillet=0.02):
    """Smooth difference: the body without the tool."""
    return Shape(lambda points: solids.carve(body(points), tool(points), fillet))


def common(first, second, fillet=0.02):
    """Smooth intersection."""
    return Shape(lambda points: solids.common(first(points), second(points), fillet))


# ---------------------------------------------------------------- solids
def sphere(radius):
    return Shape(lambda points: solids.length(points) - radius)


def ellipsoid(x, y, z):
    """Half of its size along each axis."""
    return Shape(lambda points: solids.ellipsoid(points, (0, 0, 0), (x, y, z)))


def capsule(start, end, radius, end_radius=None):
    """A capsule."""
    return Shape(lambda points: solids.capsule(points, start, end, radius, end_radius))


def tube(path, radius, fillet=0.0):
    """Capsules through several places; `radius` is one number or one for each place."""
    radii = radius if hasattr(radius, '__len__') else [radius] * len(path)
    rods = [capsule(path[i], path[i + 1], radii[i], radii[i + 1]) for i in range(len(path) - 1)]
    return melt(*rods, fillet) if fillet else Shape(lambda points: np.min([rod(points) for rod in rods], axis=0))


def box(x, y, z, edge=0.05):
    """Full sizes, edges rounded by `edge`."""
    return Shape(lambda points: solids.box(points, (0, 0, 0), (x / 2, y / 2, z / 2), edge))


def cylinder(radius, height, edge=0.03):
    """A cylinder with its base at z = 0."""
    return lathe([(0, 0), (radius, 0), (radius, height), (0, height)], edge)


def torus(radius, thickness):
    """A ring around the z axis."""
    return Shape(lambda points: np.hypot(np.hypot(points[:, 0], points[:, 1]) - radius, points[:, 2]) - thickness)


def plane(direction=(0, 0, 1), height=0.0):
    """Everything below a plane with this normal."""
    direction = np.array(direction, np.float32)
    direction = direction / np.linalg.norm(direction)
    return Shape(lambda points: points @ direction - height)


def lathe(profile, edge=0.03):
    """(radius, z) points rotated around the z axis, corners rounded by `edge`. For joining with other shapes;
    `meshes.turned` is faster for a single part."""
    outline = both_sides(profile, edge)
    return Shape(lambda points: outline_distance(np.hypot(points[:, 0], points[:, 1]), points[:, 2], outline))


def prism(outline, height, edge=0.03):
    """Outline in x and y, extruded from z = -height / 2 to height / 2, with rounded edges."""
    outline = rounded(outline, edge)

    def distance(points):
        side = outline_distance(points[:, 0], points[:, 1], outline) + edge
        top = np.abs(points[:, 2]) - (height / 2 - edge)
        return np.minimum(np.maximum(side, top), 0) + np.hypot(np.maximum(side, 0), np.maximum(top, 0)) - edge

    return Shape(distance)
