"""The picture studio: one light rig, one camera, exact output sizes.

scene.begin()                           empty scene
... build objects ...
scene.lights()                          after building: fits itself to the scene
scene.camera(pitch=18, yaw=25)          degrees above the ground, turned round the subject
scene.shoot('out/knight.webp', 400)     size in pixels, or (width, height)
"""

import atexit
import glob
import math
import os
import shutil
import tempfile
import time

import bpy
import numpy as np
from mathutils import Vector
from studio import finishing
from studio.materials import rgb, toy

THREADS = int(os.environ.get('THREADS', 4))
QUALITY = float(os.environ.get('QUALITY', 1))  # 0.2 for drafts
PASSES = dict(image='Image', normal='Normal', albedo='DiffCol')
SCRATCH = tempfile.mkdtemp(prefix='studio')
atexit.register(shutil.rmtree, SCRATCH, True)


def begin(samples=160):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    scene = bpy.context.scene
    scene.render.engine = 'CYCLES'
    cycles = scene.cycles
    cycles.samples = max(12, int(samples * QUALITY))
    cycles.use_adaptive_sampling = True
    cycles.adaptive_threshold = 0.012
    cycles.max_bounces = 6
    cycles.diffuse_bounces = 3
    cycles.glossy_bounces = 3
    cycles.transmission_bounces = 6
    cycles.sample_clamp_indirect = 3
    cycles.caustics_reflective = cycles.caustics_refractive = False
    cycles.blur_glossy = 1
    cycles.use_denoising = False  # finishing.denoise works on every build of Blender
    scene.render.threads_mode = 'FIXED'
    scene.render.threads = THREADS
    scene.render.film_transparent = True
    scene.view_settings.view_transform = 'Standard'
    scene.view_settings.look = 'None'
    layer = bpy.context.view_layer
    layer.use_pass_normal = layer.use_pass_diffuse_color = True
    scene.use_nodes = True
    tree = scene.node_tree
    tree.nodes.clear()
    render = tree.nodes.new('CompositorNodeRLayers')
    files = tree.nodes.new('CompositorNodeOutputFile')
    tree.links.new(render.outputs['Image'], tree.nodes.new('CompositorNodeComposite').inputs[0])
    files.base_path = SCRATCH
    files.format.file_format = 'OPEN_EXR'
    files.format.color_mode = 'RGBA'
    files.format.color_depth = '32'
    files.file_slots.clear()
    for name, output in PASSES.items():
        files.file_slots.new(name)
        tree.links.new(render.outputs[output], files.inputs[name])


# ---------------------------------------------------------------- light
def visible_points():
    """Every point that light and camera consider: all objects but those marked with `leave_out`."""
    graph = bpy.context.evaluated_depsgraph_get()
    points = []
    for part in bpy.context.scene.objects:
        if part.type not in ('MESH', 'CURVE') or part.get('leave_out') or part.hide_render:
            continue
        final = part.evaluated_get(graph)
        data = final.to_mesh()
        places = np.empty(len(data.vertices) * 3, np.float32)
        data.vertices.foreach_get('co', places)
        world = np.array(part.matrix_world)
        points.append(places.reshape(-1, 3) @ world[:3, :3].T + world[:3, 3])
        final.to_mesh_clear()
    return np.concatenate(points)


def add_lamp(kind, name, place, power, colour):
    lamp = bpy.data.lights.new(name, kind)
    lamp.energy = power
    lamp.color = rgb(colour)
    made = bpy.data.objects.new(name, lamp)
    bpy.context.scene.collection.objects.link(made)
    made.location = place
    return made


def look_along(made, direction):
    made.rotation_euler = Vector(direction).to_track_quat('-Z', 'Y').to_euler()


def disc_lamp(name, place, target, size, power, colour):
    """A round area light aimed at the target."""
    made = add_lamp('AREA', name, place, power, colour)
    made.data.shape = 'DISK'
    made.data.size = size
    look_along(made, Vector(target) - Vector(place))


def flame(place, power):
    """A small warm point light."""
    add_lamp('POINT', 'flame', place, power, '#ffb060').data.shadow_soft_size = 0.4


def sun(direction, power, colour, softness):
    """Directional light, the same everywhere in the picture."""
    made = add_lamp('SUN', 'sun', (0, 0, 0), power, colour)
    made.data.angle = softness
    look_along(made, direction)


def lights(yaw=0, key=1.0, fill=1.0, rim=1.0, center=None, radius=None, soft=1.0, above=False):
    """Key light top left (as seen from the camera at `yaw`), cool rim light from behind right, violet-blue sky as fill
    light. soft below 1 gives sharper shadows (landscapes). above = for pictures taken straight from above, where
    'up' in the picture is +y."""
    points = visible_points()
    middle = (points.min(0) + points.max(0)) / 2 if center is None else np.array(center)
    radius = radius or float(np.linalg.norm(points - middle, axis=1).max())
    cos, sin = math.cos(math.radians(yaw)), math.sin(math.radians(yaw))

    def at(x, y, z):
        if above:
            y = -y
        return (
            middle[0] + radius * (x * cos - y * sin),
            middle[1] + radius * (x * sin + y * cos),
            middle[2] + radius * z,
        )

    power = radius * radius
    disc_lamp('key', at(-2.6, -2.6, 3.4), middle, 2.6 * radius * soft, 350 * power * key, '#fff0dc')
    disc_lamp('rim', at(2.8, 2.6, 1.6), middle, 1.8 * radius, 260 * power * rim, '#9fdcff')
    disc_lamp('low', at(1.8, -3.2, -0.6), middle, 2.4 * radius, 34 * power * fill, '#ffd2b8')
    sky(0.54 * fill)


def sky(strength):
    """Violet below, pale blue above."""
    world = bpy.data.worlds.new('sky')
    bpy.context.scene.world = world
    world.use_nodes = True
    tree = world.node_tree
    place = tree.nodes.new('ShaderNodeTexCoord')
    axes = tree.nodes.new('ShaderNodeSeparateXYZ')
    ramp = tree.nodes.new('ShaderNodeValToRGB')
    height = tree.nodes.new('ShaderNodeMapRange')
    height.inputs['From Min'].default_value = -1
    tree.links.new(place.outputs['Generated'], axes.inputs[0])
    tree.links.new(axes.outputs['Z'], height.inputs['Value'])
    tree.links.new(height.outputs[0], ramp.inputs[0])
    stops = ramp.color_ramp.elements
    stops[0].color = (*rgb('#9a78e0'), 1)
    stops[1].color = (*rgb('#e9f4ff'), 1)
    stops.new(0.5).color = (*rgb('#c3ccff'), 1)
    background = tree.nodes['Background']
    tree.links.new(ramp.outputs[0], background.inputs[0])
    background.inputs[1].default_value = strength


def shadow_ground(radius=20, segments=64):
    """Invisible ground that shows only the shadow (in the alpha channel)."""
    bpy.ops.mesh.primitive_circle_add(vertices=segments, radius=radius, fill_type='NGON', location=(0, 0, 0))
    ground = bpy.context.object
    ground.is_shadow_catcher = True
    ground['leave_out'] = 1
    ground.data.materials.append(toy('#b9b9b9', '#b9b9b9', rough=1, coat=0, glow=0))


# ---------------------------------------------------------------- camera and output
def camera(pitch=15, yaw=0, size=None, lens=110, margin=0.03, parallel=False, look=None, scale=None):
    """Frames the whole scene by default. For pictures of a series set a fixed frame: `look` is the point in the middle,
    `scale` the longer side in scene units at that point."""
    scene = bpy.context.scene
    data = bpy.data.cameras.new('camera')
    made = bpy.data.objects.new('camera', data)
    scene.collection.objects.link(made)
    scene.camera = made
    turn, rise = math.radians(yaw), math.radians(pitch)
    back = Vector((math.sin(turn) * math.cos(rise), -math.cos(turn) * math.cos(rise), math.sin(rise)))
    if pitch > 89.9:
        made.rotation_euler = (0, 0, turn)
    else:
        look_along(made, -back)
    data.clip_end = 500
    if size:
        scene.render.resolution_x, scene.render.resolution_y = (size, size) if isinstance(size, int) else size
    if parallel:
        data.type = 'ORTHO'
    else:
        data.lens = lens
    if look is not None:
        data.ortho_scale = scale
        made.location = Vector(look) + back * (60 if parallel else lens / 36 * scale)
        return
    bpy.context.view_layer.update()
    graph = bpy.context.evaluated_depsgraph_get()
    place, width = made.camera_fit_coords(graph, visible_points().ravel().tolist())
    if parallel:
        made.location = place + back * 40
        data.ortho_scale = width / (1 - 2 * margin)
    else:
        made.location = place
        data.lens = lens * (1 - 2 * margin)


def passes():
    """The last render as arrays (height, width, 4), top row first."""
    result = {}
    for name in PASSES:
        image = bpy.data.images.load(glob.glob(f'{SCRATCH}/{name}*.exr')[0])
        if name == 'normal':
            image.colorspace_settings.name = 'Non-Color'
        width, height = image.size
        values = np.empty(width * height * 4, np.float32)
        image.pixels.foreach_get(values)
        result[name] = values.reshape(height, width, 4)[::-1]
        bpy.data.images.remove(image)
    return result


def save(picture, path, quality=92):
    """picture: (height, width, 4) sRGB values with straight alpha, top row first. PNG or WebP by the file name."""
    height, width = picture.shape[:2]
    image = bpy.data.images.new('out', width, height, alpha=True)
    image.pixels.foreach_set(np.ascontiguousarray(np.clip(picture, 0, 1)[::-1], np.float32).ravel())
    image.update()
    settings = bpy.context.scene.render.image_settings
    settings.file_format = 'WEBP' if path.endswith('.webp') else 'PNG'
    settings.color_mode = 'RGBA' if picture[..., 3].min() < 1 else 'RGB'
    settings.quality = quality
    settings.compression = 100
    settings.color_depth = '8'
    os.makedirs(os.path.dirname(os.path.abspath(path)), exist_ok=True)
    image.save_render(os.path.abspath(path), scene=bpy.context.scene)
    bpy.data.images.remove(image)


def shoot(path, size=400, quality=92, finish=None, oversample=None):
    """Renders, denoises, applies tone mapping, and writes the file. finish(picture) may change the finished array
    (background, glow). oversample=2 (default up to 512 px) renders at twice the size and scales down, for clean
    edges."""
    start = time.time()
    width, height = (size, size) if isinstance(size, int) else size
    picture = rendered(width, height, oversample)
    if finish:
        picture = finish(picture)
    save(picture, path, quality)
    print(f'{os.path.basename(path)}  {width}x{height}  {time.time() - start:.0f} s', flush=True)
    return picture


def rendered(width, height, oversample):
    scene = bpy.context.scene
    factor = oversample or (2 if max(width, height) <= 512 else 1)
    samples = scene.cycles.samples
    scene.cycles.samples = max(8, samples * 3 // (2 * factor * factor) if factor > 1 else samples)
    render = scene.render
    render.resolution_x, render.resolution_y, render.resolution_percentage = width * factor, height * factor, 100
    for file in glob.glob(f'{SCRATCH}/*.exr'):
        os.remove(file)
    bpy.ops.render.render()
    layers = passes()
    grain = min(0.06, 0.024 * math.sqrt(128 / scene.cycles.samples))
    clean = finishing.denoise(layers['image'], layers['normal'], layers['albedo'], grain)
    scene.cycles.samples = samples
    alpha = np.clip(clean[..., 3:], 0, 1)
    colours = finishing.tone(clean[..., :3] / np.maximum(alpha, 1e-4))
    picture = np.concatenate([colours * alpha, alpha], 2)
    if factor > 1:
        picture = picture.reshape(height, factor, width, factor, 4).mean((1, 3))
    picture[..., :3] /= np.maximum(picture[..., 3:], 1e-4)
    return picture
