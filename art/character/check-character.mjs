// node check-character.mjs file.glb [--skin]     Asserts what the games rely on. No packages needed.
import { readFileSync } from 'node:fs';
import assert from 'node:assert/strict';
const [, , file, flag] = process.argv, raw = readFileSync(file), skinOnly = flag === '--skin', jl = raw.readUInt32LE(12), g = JSON.parse(raw.subarray(20, 20 + jl)), bin = raw.subarray(28 + jl);
const KIND = { SCALAR: 1, VEC2: 2, VEC3: 3, VEC4: 4, MAT4: 16 }, TYPE = { 5121: ['readUInt8', 1, 255], 5122: ['readInt16LE', 2, 32767], 5123: ['readUInt16LE', 2, 65535], 5125: ['readUInt32LE', 4, 1], 5126: ['readFloatLE', 4, 1] };
const read = i => { const a = g.accessors[i], v = g.bufferViews[a.bufferView], n = KIND[a.type], [f, s, m] = TYPE[a.componentType], step = v.byteStride ?? n * s, o = (v.byteOffset ?? 0) + (a.byteOffset ?? 0); return Array.from({ length: a.count }, (_, k) => Array.from({ length: n }, (_, c) => bin[f](o + k * step + c * s) / (a.normalized ? m : 1))); };
const close = (a, b, e, what) => assert.ok(a.every((x, i) => Math.abs(x - b[i]) < e), `${what}: ${a.map(x => x.toFixed(3))} instead of ${b}`);

// --- names and tree
const T = { ' Pelvis': 'Root', ' Spine': ' Pelvis', chest: ' Spine', ' Neck': 'chest', head: ' Neck' };
for (const s of 'LR') { const h = s === 'L' ? ' L Hand' : 'hand_right'; Object.assign(T, { [`Bip01 ${s} Clavicle`]: 'chest', [` ${s} UpperArm`]: `Bip01 ${s} Clavicle`, [` ${s} ForeArm`]: ` ${s} UpperArm`, [h]: ` ${s} ForeArm`, [` ${s} Finger`]: h, [` ${s} Thigh`]: ' Pelvis', [` ${s} Calf`]: ` ${s} Thigh`, [` ${s} Foot`]: ` ${s} Calf`, [` ${s} Toe0`]: ` ${s} Foot` }); }
const names = g.nodes.map(n => n.name), id = n => names.indexOf(n), up = g.nodes.map((_, i) => g.nodes.findIndex(n => n.children?.includes(i)));
assert.equal(new Set(names.map(n => n.replace(/\s/g, '_').replace(/[[\].:/]/g, ''))).size, names.length, 'node names must stay unique after loading');
for (const [n, p] of Object.entries(T)) { assert.ok(id(n) >= 0, `bone "${n}" missing`); assert.equal(names[up[id(n)]], p, `parent of "${n}"`); }
assert.ok(!names.some(n => /^player$|chair/i.test(n)), 'no node may be called player or chair');

// --- one skinned mesh
assert.equal(g.skins.length, 1); assert.equal(g.meshes.length, 1); assert.equal(g.meshes[0].primitives.length, 1, 'several primitives load as several meshes');
const pr = g.meshes[0].primitives[0], A = pr.attributes; assert.ok(!A.JOINTS_1, 'at most four influences'); assert.deepEqual([...g.skins[0].joints].sort((a, b) => a - b), ['Root', ...Object.keys(T)].map(id).sort((a, b) => a - b));
const P = read(A.POSITION), J = read(A.JOINTS_0), W = read(A.WEIGHTS_0), tris = g.accessors[pr.indices].count / 3; assert.ok(tris > 5000 && tris <= 10000, `${tris} triangles`);
assert.ok(W.every(w => Math.abs(w.reduce((a, b) => a + b) - 1) < 1e-3), 'weights add up to 1');
for (const s of ['L', 'R']) { const set = new Set([s === 'L' ? ' L Hand' : 'hand_right', ` ${s} Finger`].map(n => g.skins[0].joints.indexOf(id(n)))); assert.ok(W.filter((w, i) => w.reduce((a, x, k) => a + (set.has(J[i][k]) ? x : 0), 0) > .6).length > 50, `hand ${s}: vertices above 0.6`); }
for (const im of g.images) { assert.match(im.mimeType, /png|jpeg/); assert.ok(im.bufferView >= 0, 'pictures embedded'); }

// --- matrices (columns): world = parent x local
const mul = (a, b) => { const o = new Array(16).fill(0); for (let c = 0; c < 4; c++) for (let r = 0; r < 4; r++) for (let k = 0; k < 4; k++) o[c * 4 + r] += a[k * 4 + r] * b[c * 4 + k]; return o; };
const trs = ([x, y, z], [a, b, c, d]) => [1 - 2 * (b * b + c * c), 2 * (a * b + c * d), 2 * (a * c - b * d), 0, 2 * (a * b - c * d), 1 - 2 * (a * a + c * c), 2 * (b * c + a * d), 0, 2 * (a * c + b * d), 2 * (b * c - a * d), 1 - 2 * (a * a + b * b), 0, x, y, z, 1];
const world = move => { const w = []; const of = i => i < 0 ? trs([0, 0, 0], [0, 0, 0, 1]) : w[i] ??= mul(of(up[i]), trs(move?.[i]?.translation ?? g.nodes[i].translation ?? [0, 0, 0], move?.[i]?.rotation ?? g.nodes[i].rotation ?? [0, 0, 0, 1])); return g.nodes.map((_, i) => of(i)); };
const rest = world(), at = n => rest[id(n)].slice(12, 15), axis = (n, k) => rest[id(n)].slice(k * 4, k * 4 + 3), sub = (a, b) => a.map((x, i) => x - b[i]), unit = a => a.map(x => x / Math.hypot(...a));

// --- size, facing, bone axes
const ys = P.map(p => p[1]), low = Math.min(...ys), high = Math.max(...ys); close([low, high], [0, 1.75], .01, 'feet and top of the head');
assert.ok(at(' L Thigh')[0] > .05 && at(' R Thigh')[0] < -.05, 'left side at +x'); assert.ok(at(' L Toe0')[2] > at(' L Foot')[2] + .05, 'faces +z');
close([...axis('head', 1), ...axis('head', 2)], [0, 1, 0, 0, 0, 1], .05, 'head: +y up, +z forward');
for (const [h, f, m] of [['hand_right', ' R Finger', -1], [' L Hand', ' L Finger', 1]]) {
  const d = sub(at(f), at(h)); close(axis(h, 1), unit(d), .05, `${h}: +y to the finger`); close(axis(h, 0), [0, 0, m], .05, `${h}: x along the knuckles`); assert.ok(axis(h, 2)[1] > .7, `${h}: +z out of the back of the hand`); assert.ok(Math.abs(Math.hypot(...d) - .127) < .02, `${h}: 0.127 to the finger`);
}

// --- clips
const LOOP = /^(Idle|IdleGun|IdleBomb|HoldBomb|ArenaStand|ArenaWalk|ShopPreview)$/, joints = g.skins[0].joints, inv = read(g.skins[0].inverseBindMatrices);
if (skinOnly) assert.ok(!g.animations, 'a skin carries no clips');
else {
  const have = g.animations.map(a => a.name); for (const n of ['Idle', 'ArenaStand', 'ArenaWalk', 'ArenaFall', 'Shoot', 'ThrowBomb', 'Die']) assert.ok(have.includes(n), `clip ${n} missing`);
  for (const a of g.animations) {
    const ch = a.channels.map(c => ({ ...c.target, t: read(a.samplers[c.sampler].input).flat(), v: read(a.samplers[c.sampler].output) })), len = Math.max(...ch.map(c => c.t.at(-1)));
    assert.ok(ch.every(c => c.path === 'rotation' || (c.path === 'translation' && names[c.node] === ' Pelvis')), `${a.name}: only the pelvis moves, all others turn`);
    assert.ok(len <= 3.001 && Math.max(...ch.map(c => c.t.length)) <= Math.round(len * 30) + 1, `${a.name}: at most 30 keys a second`);
    if (LOOP.test(a.name)) for (const c of ch) { const d = c.path === 'rotation' ? 1 - Math.abs(c.v[0].reduce((s, x, i) => s + x * c.v.at(-1)[i], 0)) : Math.hypot(...sub(c.v[0], c.v.at(-1))); assert.ok(d < 1e-3, `${a.name} does not close: ${names[c.node]}`); }
    let min = 9, max = -9, first;                                     // lowest skin point over the whole clip
    for (let f = 0; f <= Math.round(len * 30); f += 2) {
      const m = {}; for (const c of ch) { const k = c.v[c.t.length === 2 ? 0 : Math.min(f, c.v.length - 1)]; (m[c.node] ??= {})[c.path] = c.path === 'rotation' ? unit(k) : k; }
      const w = world(m), b = joints.map((j, i) => mul(w[j], inv[i])); let y = 9; P.forEach((p, i) => { let s = 0; for (let k = 0; k < 4; k++) if (W[i][k]) { const q = b[J[i][k]]; s += W[i][k] * (q[1] * p[0] + q[5] * p[1] + q[9] * p[2] + q[13]); } if (s < y) y = s; });
      first ??= y; min = Math.min(min, y); max = Math.max(max, y);
    }
    console.log(`  ${a.name.padEnd(12)} ${len.toFixed(2)} s, lowest point ${min.toFixed(3)} to ${max.toFixed(3)}`); assert.ok(min > -.025, `${a.name} sinks into the ground`); if (/Stand|Throw|Receive|Hold|IdleBomb/.test(a.name)) assert.ok(max < .02, `${a.name} floats`);
  }
}
console.log(`${file}: ${tris} triangles, ${P.length} points, ${g.animations?.length ?? 0} clips, ${(raw.length / 1024).toFixed(0)} kB: good`);
