"""The palette and the materials: satin vinyl that runs to a deeper tone at its foot."""

import bpy
import numpy as np


PAL = dict(
    deep='#1f6299',
    cyan='#15dff5',
    sand='#D29D73',
    gold='#f5b820',
    coral='#f0524a',
    leaf='#59b946',
    navy='#1d3a72',
    ink='#26264f',
    cream='#fbe9cf',
    white='#f6f2ff',
    turq='#12a9b8',
    stone='#e7c49c',
    plum='#7b4fc9',
    orange='#f58a2e',
    pink='#ff8fa0',
    brown='#8a5236',
    grey='#a9b2cc',
)


def rgb(h):
    """'#rrggbb' or palette name -> linear colour."""
    if not isinstance(h, str):
        return tuple(h)[:3]
    h = PAL.get(h, h).lstrip('#')
    c = [int(h[i : i + 2], 16) / 255 for i in (0, 2, 4)]
    return tuple(x / 12.92 if x <= 0.04045 else ((x + 0.055) / 1.055) ** 2.4 for x in c)


# ------------------------------------------------------------------ materials
def toy(color, low=None, rough=0.36, coat=0.35, glow=0.30, sss=0.0, metal=0.0, emit=0.0, name=None, paint=False):
    """Satin vinyl. `low` = colour at the foot of the object (soft gradient, default: a deeper, cooler
    tone of the colour); glow = how much the edges light up, the trick that makes it soft."""
    m = bpy.data.materials.new(name or 'toy')
    m.use_nodes = True
    nt = m.node_tree
    n = nt.nodes
    l = nt.links
    b = n['Principled BSDF']
    c = np.array(rgb(color))
    lo = np.array(rgb(low)) if low is not None else deeper(c)
    if paint:
        a = n.new('ShaderNodeVertexColor')
        a.layer_name = 'Col'
        base = a.outputs['Color']
    else:
        tc = n.new('ShaderNodeTexCoord')
        sx = n.new('ShaderNodeSeparateXYZ')
        l.new(tc.outputs['Generated'], sx.inputs[0])
        mr = n.new('ShaderNodeMapRange')
        mr.interpolation_type = 'SMOOTHSTEP'
        mr.inputs['From Max'].default_value = 0.85
        l.new(sx.outputs['Z'], mr.inputs['Value'])
        mx = mix(nt, mr.outputs[0], (*lo, 1), (*c, 1))
        base = mx
    lw = n.new('ShaderNodeLayerWeight')
    lw.inputs['Blend'].default_value = 0.35
    pw = n.new('ShaderNodeMath')
    pw.operation = 'MULTIPLY'
    pw.inputs[1].default_value = glow
    l.new(lw.outputs['Facing'], pw.inputs[0])
    lighter = np.clip(c * 1.35 + 0.05, 0, 1)
    base = mix(nt, pw.outputs[0], base, (*lighter, 1))
    l.new(base, b.inputs['Base Color'])
    b.inputs['Roughness'].default_value = rough
    b.inputs['Specular'].default_value = 0.42
    b.inputs['Clearcoat'].default_value = coat
    b.inputs['Clearcoat Roughness'].default_value = 0.16
    b.inputs['Metallic'].default_value = metal
    if sss:
        b.inputs['Subsurface'].default_value = sss
        b.inputs['Subsurface Radius'].default_value = (0.12, 0.05, 0.04)
        l.new(base, b.inputs['Subsurface Color'])
    if emit:
        l.new(base, b.inputs['Emission'])
        b.inputs['Emission Strength'].default_value = emit
    return m


def gold():
    return toy('#ffc02a', '#f07d12', rough=0.24, coat=0.6, metal=0.25, glow=0.45, name='gold')


def gem(color='cyan'):
    return toy(color, rough=0.12, coat=1, glow=0.6, emit=0.25, name='gem')


def ink(color='#241f45'):
    return toy(color, rough=0.22, coat=0.8, glow=0.15, name='ink')


def light(color, power=3):
    return toy(color, color, emit=power, name='light')


def deeper(c):
    """The shade of a colour: darker, a little toward violet-blue, never toward grey."""
    return np.clip(np.array(c) * np.array([0.62, 0.56, 0.78]) + np.array([0.006, 0, 0.022]), 0, 1)


def mix(nt, fac, a, b, mode='MIX'):
    x = nt.nodes.new('ShaderNodeMixRGB')
    x.blend_type = mode
    for k, v in ((0, fac), (1, a), (2, b)):
        if hasattr(v, 'links'):
            nt.links.new(v, x.inputs[k])
        else:
            x.inputs[k].default_value = v
    return x.outputs[0]
