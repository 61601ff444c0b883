"""The picture studio: one light rig, one family of materials, exact output sizes.

from studio import scene as st
st.begin()                              empty scene
red = st.toy('#f0564a')                 a material
... build objects ...
st.lights()                             after building: fits itself to the scene
st.camera(pitch=18, yaw=25)             degrees above the ground, turned round the subject
st.shoot('out/knight.webp', 400)        size in pixels, or (w, h)
"""

import atexit, bpy, glob, math, os, shutil, tempfile, time
import numpy as np
from studio.finishing import *
from mathutils import Vector
from studio.materials import *

THREADS = int(os.environ.get('THREADS', 4))
TMP = tempfile.mkdtemp(prefix='studio')
atexit.register(shutil.rmtree, TMP, True)
QUALITY = float(os.environ.get('QUALITY', 1))  # 0.2 for drafts


def begin(samples=160):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    sc = bpy.context.scene
    sc.render.engine = 'CYCLES'
    cy = sc.cycles
    cy.samples = max(12, int(samples * QUALITY))
    cy.use_adaptive_sampling = True
    cy.adaptive_threshold = 0.012
    cy.max_bounces = 6
    cy.diffuse_bounces = 3
    cy.glossy_bounces = 3
    cy.transmission_bounces = 6
    cy.sample_clamp_indirect = 3
    cy.caustics_reflective = cy.caustics_refractive = False
    cy.blur_glossy = 1
    cy.use_denoising = False  # own filter below: works on every build
    r = sc.render
    r.threads_mode = 'FIXED'
    r.threads = THREADS
    r.film_transparent = True
    v = sc.view_settings
    v.view_transform = 'Standard'
    v.look = 'None'
    vl = bpy.context.view_layer
    vl.use_pass_normal = vl.use_pass_diffuse_color = True
    sc.use_nodes = True
    nt = sc.node_tree
    nt.nodes.clear()
    rl = nt.nodes.new('CompositorNodeRLayers')
    fo = nt.nodes.new('CompositorNodeOutputFile')
    nt.links.new(rl.outputs['Image'], nt.nodes.new('CompositorNodeComposite').inputs[0])
    fo.base_path = TMP
    fo.format.file_format = 'OPEN_EXR'
    fo.format.color_mode = 'RGBA'
    fo.format.color_depth = '32'
    fo.file_slots.clear()
    for k, src in (('image', 'Image'), ('normal', 'Normal'), ('albedo', 'DiffCol')):
        fo.file_slots.new(k)
        nt.links.new(rl.outputs[src], fo.inputs[k])
    return sc


# ------------------------------------------------------------------ light
def bounds(obs=None):
    dg = bpy.context.evaluated_depsgraph_get()
    pts = []
    for o in obs or bpy.context.scene.objects:
        if o.type not in ('MESH', 'CURVE') or o.get('nofit') or o.hide_render:
            continue
        e = o.evaluated_get(dg)
        me = e.to_mesh()
        k = np.empty(len(me.vertices) * 3, np.float32)
        me.vertices.foreach_get('co', k)
        m = np.array(o.matrix_world)
        pts.append(k.reshape(-1, 3) @ m[:3, :3].T + m[:3, 3])
        e.to_mesh_clear()
    return np.concatenate(pts)


def area(name, loc, target, size, power, color):
    L = bpy.data.lights.new(name, 'AREA')
    L.shape = 'DISK'
    L.size = size
    L.energy = power
    L.color = rgb(color)
    o = bpy.data.objects.new(name, L)
    bpy.context.scene.collection.objects.link(o)
    o.location = loc
    o.rotation_euler = (Vector(target) - Vector(loc)).to_track_quat('-Z', 'Y').to_euler()
    return o


def lights(yaw=0, key=1.0, fill=1.0, rim=1.0, center=None, radius=None, soft=1.0, above=False):
    """Key top left (as seen from the camera at `yaw`), cool rim from behind right, violet-blue sky fill.
    soft below 1 gives crisper shadows (landscapes).
    above = for pictures taken straight from above, where 'up' in the picture is +y."""
    p = bounds()
    c = (p.min(0) + p.max(0)) / 2 if center is None else np.array(center)
    r = radius or float(np.linalg.norm(p - c, axis=1).max())
    a = math.radians(yaw)

    def at(x, y, z):
        if above:
            y = -y
        return (
            c[0] + r * (x * math.cos(a) - y * math.sin(a)),
            c[1] + r * (x * math.sin(a) + y * math.cos(a)),
            c[2] + r * z,
        )

    e = r * r
    area('key', at(-2.6, -2.6, 3.4), c, 2.6 * r * soft, 350 * e * key, '#fff0dc')
    area('rim', at(2.8, 2.6, 1.6), c, 1.8 * r, 260 * e * rim, '#9fdcff')
    area('low', at(1.8, -3.2, -0.6), c, 2.4 * r, 34 * e * fill, '#ffd2b8')
    w = bpy.data.worlds.new('sky')
    bpy.context.scene.world = w
    w.use_nodes = True
    nt = w.node_tree
    n = nt.nodes
    tc = n.new('ShaderNodeTexCoord')
    sx = n.new('ShaderNodeSeparateXYZ')
    cr = n.new('ShaderNodeValToRGB')
    mr = n.new('ShaderNodeMapRange')
    mr.inputs['From Min'].default_value = -1
    nt.links.new(tc.outputs['Generated'], sx.inputs[0])
    nt.links.new(sx.outputs['Z'], mr.inputs['Value'])
    nt.links.new(mr.outputs[0], cr.inputs[0])
    k = cr.color_ramp.elements
    k[0].color = (*rgb('#9a78e0'), 1)
    k[1].color = (*rgb('#e9f4ff'), 1)
    k.new(0.5).color = (*rgb('#c3ccff'), 1)
    nt.links.new(cr.outputs[0], n['Background'].inputs[0])
    n['Background'].inputs[1].default_value = 0.54 * fill


# ------------------------------------------------------------------ camera and output
def camera(pitch=15, yaw=0, size=None, lens=110, margin=0.03, ortho=False, fit=None, look=None, scale=None):
    """Fits itself round everything not marked o['nofit']. Or give a fixed frame:
    `look` is the point in the middle, `scale` the longer side in scene units at that point."""
    sc = bpy.context.scene
    cam = bpy.data.cameras.new('cam')
    o = bpy.data.objects.new('cam', cam)
    sc.collection.objects.link(o)
    sc.camera = o
    a, b = math.radians(yaw), math.radians(pitch)
    back = Vector((math.sin(a) * math.cos(b), -math.cos(a) * math.cos(b), math.sin(b)))
    o.rotation_euler = (0, 0, a) if pitch > 89.9 else (-back).to_track_quat('-Z', 'Y').to_euler()
    cam.clip_end = 500
    if size:
        sc.render.resolution_x, sc.render.resolution_y = (size, size) if isinstance(size, int) else size
    if ortho:
        cam.type = 'ORTHO'
    else:
        cam.lens = lens
    if look is not None:  # fixed frame: same size in every picture of a series
        cam.ortho_scale = scale
        o.location = Vector(look) + back * (60 if ortho else lens / 36 * scale)
        return o
    bpy.context.view_layer.update()
    p = bounds(fit)
    loc, s = o.camera_fit_coords(bpy.context.evaluated_depsgraph_get(), p.ravel().tolist())
    if ortho:
        o.location = loc + back * 40
        cam.ortho_scale = s / (1 - 2 * margin)
    else:
        o.location = loc
        cam.lens = lens * (1 - 2 * margin)
    return o


def catcher(r=20, z=0.0, seg=64):
    """Invisible ground that keeps only the shadow (in the alpha). Not counted when the camera fits itself."""
    bpy.ops.mesh.primitive_circle_add(vertices=seg, radius=r, fill_type='NGON', location=(0, 0, z))
    o = bpy.context.object
    o.is_shadow_catcher = True
    o['nofit'] = 1
    m = toy('#b9b9b9', '#b9b9b9', rough=1, coat=0, glow=0)
    o.data.materials.append(m)
    return o


def passes():
    """The last render as arrays (height, width, 4), top row first."""
    out = {}
    for k in ('image', 'normal', 'albedo'):
        im = bpy.data.images.load(glob.glob(os.path.join(TMP, k + '*.exr'))[0])
        im.colorspace_settings.name = 'Non-Color' if k == 'normal' else im.colorspace_settings.name
        a = np.empty(im.size[0] * im.size[1] * 4, np.float32)
        im.pixels.foreach_get(a)
        out[k] = a.reshape(im.size[1], im.size[0], 4)[::-1]
        bpy.data.images.remove(im)
    return out


def save(a, path, quality=92):
    """a: (h, w, 4) screen values with straight alpha, top row first. PNG or WebP by the file name."""
    h, w = a.shape[:2]
    sc = bpy.context.scene
    im = bpy.data.images.new('out', w, h, alpha=True)
    im.pixels.foreach_set(np.ascontiguousarray(np.clip(a, 0, 1)[::-1], np.float32).ravel())
    im.update()
    f = sc.render.image_settings
    f.file_format = 'WEBP' if path.endswith('.webp') else 'PNG'
    f.color_mode = 'RGBA' if a[..., 3].min() < 1 else 'RGB'
    f.quality = quality
    f.compression = 100
    f.color_depth = '8'
    os.makedirs(os.path.dirname(os.path.abspath(path)), exist_ok=True)
    im.save_render(os.path.abspath(path), scene=sc)
    bpy.data.images.remove(im)


def shoot(path, size=400, quality=92, exposure=1.0, post=None, clean=True, ss=None):
    """Render, clean, tone, write. post(rgba) may repaint the finished array (backgrounds, glow).
    ss=2 (default up to 512 px) renders twice as large and shrinks the finished picture: clean, crisp edges."""
    sc = bpy.context.scene
    w, h = (size, size) if isinstance(size, int) else size
    r = sc.render
    t = time.time()
    ss = ss or (2 if max(w, h) <= 512 else 1)
    n = sc.cycles.samples
    sc.cycles.samples = max(8, n * 3 // (2 * ss * ss) if ss > 1 else n)
    r.resolution_x, r.resolution_y, r.resolution_percentage = w * ss, h * ss, 100
    for f in glob.glob(TMP + '/*.exr'):
        os.remove(f)
    bpy.ops.render.render()
    t1 = time.time()
    p = passes()
    im = p['image']
    if clean:
        im = denoise(im, p['normal'], p['albedo'], sigma=min(0.06, 0.024 * math.sqrt(128 / sc.cycles.samples)))
    a = np.clip(im[..., 3:], 0, 1)
    c = tone(im[..., :3] / np.maximum(a, 1e-4), exposure)
    out = np.concatenate([c * a, a], 2)
    sc.cycles.samples = n
    if ss > 1:
        out = out.reshape(h, ss, w, ss, 4).mean((1, 3))
    out[..., :3] /= np.maximum(out[..., 3:], 1e-4)
    if post:
        out = post(out)
    save(out, path, quality)
    print(
        '%s  %dx%d  render %.1f s, finish %.1f s, %d kB'
        % (os.path.basename(path), w, h, t1 - t, time.time() - t1, os.path.getsize(path) / 1024),
        flush=True,
    )
    return out
