"""Meshes: from distance functions, from turned outlines, from height fields."""

import bmesh, bpy, math
import numpy as np
from studio.outlines import mirrored

F = np.float32


def land(f, x0, x1, y0, y1, step, mat=None, name='land'):
    """Height field: f(x, y) -> (height, colour (N,3))."""
    nx, ny = int((x1 - x0) / step), int((y1 - y0) / step)
    xs = np.linspace(x0, x1, nx)
    ys = np.linspace(y0, y1, ny)
    X, Y = np.meshgrid(xs, ys)
    x, y = X.ravel(), Y.ravel()
    h, c = f(x, y)
    v = np.stack([x, y, h], 1).astype(F)
    i = np.arange(nx * ny).reshape(ny, nx)
    q = np.stack([i[:-1, :-1], i[:-1, 1:], i[1:, 1:], i[1:, :-1]], -1).reshape(-1, 4)
    me = bpy.data.meshes.new(name)
    me.vertices.add(len(v))
    me.vertices.foreach_set('co', v.ravel())
    me.loops.add(q.size)
    me.loops.foreach_set('vertex_index', q.ravel().astype(np.int32))
    me.polygons.add(len(q))
    me.polygons.foreach_set('loop_start', np.arange(0, q.size, 4, dtype=np.int32))
    me.polygons.foreach_set('loop_total', np.full(len(q), 4, np.int32))
    me.polygons.foreach_set('use_smooth', np.ones(len(q), bool))
    me.update(calc_edges=True)
    at = me.color_attributes.new('Col', 'FLOAT_COLOR', 'POINT')
    at.data.foreach_set('color', np.concatenate([c, np.ones((len(c), 1))], 1).astype(F).ravel())
    return add(me, name, mat)


# ---------------------------------------------------------------- meshing
def mesh(shape, name='part', n=120, bound=3.0, mat=None, paint=None, normals=True):
    """Surface nets. n = cells along the longest side; the extent is found by itself inside +-bound."""
    while True:
        m = 56
        ax = np.linspace(-bound, bound, m, dtype=F)
        h = ax[1] - ax[0]
        P = np.stack(np.meshgrid(ax, ax, ax, indexing='ij'), -1).reshape(-1, 3)
        near = P[shape(P) < h * 0.95]
        if len(near) and np.abs(near).max() > bound - h and bound < 100:
            bound *= 2
            continue  # shape reaches the edge: look wider
        break
    if not len(near):
        raise ValueError('nothing inside the bound: ' + name)
    lo, hi = near.min(0) - h, near.max(0) + h
    for _ in range(2):  # tighten
        ax3 = [np.linspace(lo[i], hi[i], 40, dtype=F) for i in range(3)]
        c = max((hi - lo) / 39)
        P = np.stack(np.meshgrid(*ax3, indexing='ij'), -1).reshape(-1, 3)
        near = P[shape(P) < c * 0.95]
        lo, hi = np.maximum(lo, near.min(0) - c), np.minimum(hi, near.max(0) + c)
    B = 8
    c = float(max(hi - lo)) / n
    nb = np.ceil((hi - lo) / (c * B)).astype(int) + 1
    N = nb * B
    lo = (lo + hi) / 2 - N * c / 2
    bc = np.stack(np.meshgrid(*[np.arange(k) for k in nb], indexing='ij'), -1).reshape(-1, 3)
    cen = (lo + (bc * B + (B - 1) / 2) * c).astype(F)
    d = shape(cen)
    V = np.repeat(np.repeat(np.repeat(d.reshape(nb), B, 0), B, 1), B, 2).astype(F)
    act = bc[np.abs(d) < c * B * 1.35]
    loc = np.stack(np.meshgrid(*[np.arange(B)] * 3, indexing='ij'), -1).reshape(-1, 3)
    for k in range(0, len(act), 1500):
        idx = (act[k : k + 1500, None] * B + loc[None]).reshape(-1, 3)
        V[idx[:, 0], idx[:, 1], idx[:, 2]] = shape((lo + idx * c).astype(F))
    ins = V < 0
    cnt = sum(
        ins[i : N[0] - 1 + i, j : N[1] - 1 + j, k : N[2] - 1 + k].astype(np.int8)
        for i in (0, 1)
        for j in (0, 1)
        for k in (0, 1)
    )
    cells = np.argwhere((cnt > 0) & (cnt < 8))
    ids = np.full(N, -1, int)
    ids[tuple(cells.T)] = np.arange(len(cells))
    corners = [np.array(q) for q in np.ndindex(2, 2, 2)]
    acc = np.zeros((len(cells), 3))
    w = np.zeros(len(cells))
    for a in corners:
        for ax_ in range(3):
            if a[ax_]:
                continue
            b = a.copy()
            b[ax_] = 1
            va = V[tuple((cells + a).T)]
            vb = V[tuple((cells + b).T)]
            x = (va < 0) != (vb < 0)
            t = np.where(x, va / np.where(x, va - vb, 1), 0)
            p = a + t[:, None] * (b - a)
            acc += np.where(x[:, None], p, 0)
            w += x
    v = (lo + (cells + acc / w[:, None]) * c).astype(F)

    def grad(p, e=c * 0.5):
        g = np.stack([shape(p + np.eye(3, dtype=F)[i] * e) - shape(p - np.eye(3, dtype=F)[i] * e) for i in range(3)], 1)
        return g / np.maximum(np.linalg.norm(g, axis=1, keepdims=True), 1e-9)

    g = grad(v)
    for _ in range(2):
        v = (v - g * np.clip(shape(v), -c * 0.5, c * 0.5)[:, None]).astype(F)
    quads = []
    for ax_ in range(3):
        a1, a2 = (ax_ + 1) % 3, (ax_ + 2) % 3
        sl0 = [slice(None)] * 3
        sl1 = [slice(None)] * 3
        sl0[ax_] = slice(0, -1)
        sl1[ax_] = slice(1, None)
        A, Bq = ins[tuple(sl0)], ins[tuple(sl1)]
        e = np.argwhere(A != Bq)
        e = e[(e[:, a1] > 0) & (e[:, a2] > 0)]
        u1 = np.eye(3, dtype=int)[a1]
        u2 = np.eye(3, dtype=int)[a2]
        q = np.stack([ids[tuple((e - x).T)] for x in (u1 + u2, u2, 0 * u1, u1)], 1)
        flip = ~A[tuple(e.T)]
        q[flip] = q[flip][:, ::-1]
        quads.append(q)
    q = np.concatenate(quads)
    q = q[(q >= 0).all(1)]
    me = bpy.data.meshes.new(name)
    me.vertices.add(len(v))
    me.vertices.foreach_set('co', v.ravel())
    me.loops.add(q.size)
    me.loops.foreach_set('vertex_index', q.ravel().astype(np.int32))
    me.polygons.add(len(q))
    me.polygons.foreach_set('loop_start', np.arange(0, q.size, 4, dtype=np.int32))
    me.polygons.foreach_set('loop_total', np.full(len(q), 4, np.int32))
    me.polygons.foreach_set('use_smooth', np.ones(len(q), bool))
    me.update(calc_edges=True)
    me.validate()
    if normals:
        me.use_auto_smooth = True
        me.auto_smooth_angle = math.pi
        g = grad(v)
        for _ in range(2):  # blur the normals a little: hides facets of outlines
            m_ = g[q].mean(1)
            k_ = g * 0.5
            for i in range(4):
                np.add.at(k_, q[:, i], m_)
            g = k_ / np.maximum(np.linalg.norm(k_, axis=1, keepdims=True), 1e-9)
        me.normals_split_custom_set_from_vertices(g.astype(float))
    if paint:
        col = np.ones((len(v), 4), F)
        col[:, :3] = paint(v)
        at = me.color_attributes.new('Col', 'FLOAT_COLOR', 'POINT')
        at.data.foreach_set('color', col.ravel())
    return add(me, name, mat)


def add(me, name, mat=None):
    ob = bpy.data.objects.new(name, me)
    bpy.context.scene.collection.objects.link(ob)
    if mat:
        me.materials.append(mat)
    return ob


def turn(profile, e=0.03, seg=72, name='turn', mat=None, at=(0, 0, 0)):
    """Turned part straight as a mesh: (radius, z) outline, corners rounded by e."""
    pts = [p for p in mirrored(profile, e)]
    k = [i for i, p in enumerate(pts) if p[0] >= -1e-6]
    right = [pts[i] for i in k]
    sorted(right, key=lambda p: p[1])
    start = min(range(len(right)), key=lambda i: (right[i][0] > 1e-5, right[i][1]))
    right = right[start:] + right[:start]
    if right[0][0] > 1e-5:
        right = [(0, right[0][1])] + right
    if right[-1][0] > 1e-5:
        right.append((0, right[-1][1]))
    vs = []
    fs = []
    for r, z in right:
        for s in range(seg):
            a = 2 * math.pi * s / seg
            vs.append((max(r, 0) * math.cos(a), max(r, 0) * math.sin(a), z))
    for i in range(len(right) - 1):
        for s in range(seg):
            t = (s + 1) % seg
            fs.append((i * seg + s, i * seg + t, (i + 1) * seg + t, (i + 1) * seg + s))
    me = bpy.data.meshes.new(name)
    me.from_pydata(vs, [], fs)
    bm = bmesh.new()
    bm.from_mesh(me)
    bmesh.ops.remove_doubles(bm, verts=bm.verts, dist=1e-5)
    bmesh.ops.recalc_face_normals(bm, faces=bm.faces)
    bm.to_mesh(me)
    bm.free()
    me.polygons.foreach_set('use_smooth', [True] * len(me.polygons))
    me.use_auto_smooth = True
    me.auto_smooth_angle = math.radians(50)
    ob = add(me, name, mat)
    ob.location = at
    return ob


def rbox(x, y, z, r=0.05, mat=None, name='box'):
    """Rounded box straight as a mesh: for walls, steps, bars. Faster than mesh(box(...)) and exact at any length."""
    h = (x / 2, y / 2, z / 2)
    v = [(a * h[0], b * h[1], c * h[2]) for a in (-1, 1) for b in (-1, 1) for c in (-1, 1)]
    me = bpy.data.meshes.new(name)
    me.from_pydata(v, [], [(0, 1, 3, 2), (4, 6, 7, 5), (0, 4, 5, 1), (2, 3, 7, 6), (0, 2, 6, 4), (1, 5, 7, 3)])
    bm = bmesh.new()
    bm.from_mesh(me)
    bmesh.ops.bevel(
        bm, geom=bm.edges[:], offset=min(r, min(h) * 0.98), segments=5, profile=0.5, affect='EDGES', clamp_overlap=True
    )
    bmesh.ops.recalc_face_normals(bm, faces=bm.faces)
    bm.to_mesh(me)
    bm.free()
    me.polygons.foreach_set('use_smooth', [True] * len(me.polygons))
    me.use_auto_smooth = True
    me.auto_smooth_angle = math.radians(40)
    return add(me, name, mat)
