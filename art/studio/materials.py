"""Materials: mainly satin vinyl with a darker tone at the bottom."""

import bpy
import numpy as np


def rgb(colour):
    """'#rrggbb' or linear numbers -> linear red, green, blue."""
    if not isinstance(colour, str):
        return tuple(colour)[:3]
    screen = [int(colour[i : i + 2], 16) / 255 for i in (1, 3, 5)]
    return tuple(x / 12.92 if x <= 0.04045 else ((x + 0.055) / 1.055) ** 2.4 for x in screen)


def linear(colour):
    """The same as an array, for painting points."""
    return np.array(rgb(colour), np.float32)


def deeper(colour):
    """Shadow tone of a colour: darker and a little more violet-blue, never grey."""
    return np.clip(np.array(colour) * np.array([0.62, 0.56, 0.78]) + np.array([0.006, 0, 0.022]), 0, 1)


def toy(colour, foot=None, rough=0.36, coat=0.35, glow=0.30, metal=0.0, emit=0.0, name='toy', paint=False):
    """Satin vinyl. `foot` is the colour at the object's bottom (default: a darker tone); `glow` is how much the edges
    are brightened, which makes it look soft. With paint=True the mesh has its own vertex colours."""
    material = bpy.data.materials.new(name)
    material.use_nodes = True
    tree = material.node_tree
    surface = tree.nodes['Principled BSDF']
    top = np.array(rgb(colour))
    low = np.array(rgb(foot)) if foot is not None else deeper(top)
    if paint:
        own = tree.nodes.new('ShaderNodeVertexColor')
        own.layer_name = 'Col'
        base = own.outputs['Color']
    else:
        base = mix(tree, height(tree), (*low, 1), (*top, 1))
    rim = tree.nodes.new('ShaderNodeLayerWeight')
    rim.inputs['Blend'].default_value = 0.35
    share = tree.nodes.new('ShaderNodeMath')
    share.operation = 'MULTIPLY'
    share.inputs[1].default_value = glow
    tree.links.new(rim.outputs['Facing'], share.inputs[0])
    lighter = np.clip(top * 1.35 + 0.05, 0, 1)
    base = mix(tree, share.outputs[0], base, (*lighter, 1))
    tree.links.new(base, surface.inputs['Base Color'])
    surface.inputs['Roughness'].default_value = rough
    surface.inputs['Specular'].default_value = 0.42
    surface.inputs['Clearcoat'].default_value = coat
    surface.inputs['Clearcoat Roughness'].default_value = 0.16
    surface.inputs['Metallic'].default_value = metal
    if emit:
        tree.links.new(base, surface.inputs['Emission'])
        surface.inputs['Emission Strength'].default_value = emit
    return material


def height(tree):
    """0 at the object's bottom to 1 near its top."""
    place = tree.nodes.new('ShaderNodeTexCoord')
    axes = tree.nodes.new('ShaderNodeSeparateXYZ')
    tree.links.new(place.outputs['Generated'], axes.inputs[0])
    soft = tree.nodes.new('ShaderNodeMapRange')
    soft.interpolation_type = 'SMOOTHSTEP'
    soft.inputs['From Max'].default_value = 0.85
    tree.links.new(axes.outputs['Z'], soft.inputs['Value'])
    return soft.outputs[0]


def mix(tree, share, first, second):
    """Mixes two colours of a material; each value is a number, a colour or another node's output."""
    node = tree.nodes.new('ShaderNodeMixRGB')
    for socket, value in zip(node.inputs, (share, first, second)):
        if hasattr(value, 'links'):
            tree.links.new(value, socket)
        else:
            socket.default_value = value
    return node.outputs[0]


def gold():
    return toy('#ffc02a', '#f07d12', rough=0.24, coat=0.6, metal=0.25, glow=0.45, name='gold')


def gem():
    return toy('#15dff5', rough=0.12, coat=1, glow=0.6, emit=0.25, name='gem')


def ink(colour):
    return toy(colour, rough=0.22, coat=0.8, glow=0.15, name='ink')


def light(colour, power):
    """An emissive material."""
    return toy(colour, colour, emit=power, name='light')
