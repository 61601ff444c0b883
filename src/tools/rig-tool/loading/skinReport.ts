/*
 * Counts how strongly each bone moves the shown model and turns the result into Persian markup for
 * the page. `computeSkinReport` has to run first: it fills `vcount` and `wsum` in
 * `viewerState.boneInfo` and returns the totals. `describeModel` takes that report as an argument,
 * while `describeInfluence` reads it from `viewerState.skinReport`, which the caller must set. The
 * advice to skin automatically and the verdict in words rest on the same minimum of influenced
 * bones, so they change together.
 */
import type { Mesh, SkinnedMesh } from 'three';
import { escapeHtml, nameAsCode } from '../page/escapeHtml.ts';
import type { Tone } from '../page/statusBox.ts';
import { knownRigBones } from '../skeleton/boneNames.ts';
import { nodeNameOf, parentBoneOf } from '../skeleton/bones.ts';
import { isWeighted } from '../skinning/skinSlots.ts';
import { type BoneNode, type SkinReport, viewerState } from '../state.ts';

/** Smaller weights do not move a vertex visibly. */
const noticeableWeight = 0.01;

/** Adds a mesh to the bones' vertex counts; returns how many of its vertices have weights. */
function countInfluences({ geometry, skeleton }: SkinnedMesh): number {
  const { boneInfo } = viewerState;
  const indices = geometry.getAttribute('skinIndex');
  const weights = geometry.getAttribute('skinWeight');
  // Skin indices refer to this mesh's own skeleton, not to `viewerState.bones`, so the counts are
  // collected by skeleton index and assigned to bones afterwards.
  const counts = skeleton.bones.map(() => 0);
  const sums = skeleton.bones.map(() => 0);
  const count = geometry.getAttribute('position').count;
  let moved = 0;
  for (let vertex = 0; vertex < count; vertex += 1) {
    let isMoved = false;
    for (let slot = 0; slot < 4; slot += 1) {
      const weight = weights.getComponent(vertex, slot);
      // Also skips unused slots with weight 0. A vertex whose four weights are all 0.01 or less
      // does not count as moved.
      if (weight <= noticeableWeight) continue;
      isMoved = true;
      const bone = indices.getComponent(vertex, slot);
      counts[bone]! += 1;
      sums[bone]! += weight;
    }
    if (isMoved) moved += 1;
  }
  for (const [index, bone] of skeleton.bones.entries()) {
    const info = boneInfo.get(bone);
    // A skeleton may hold bones the viewer does not list. Their counts are dropped, but their
    // vertices remain in the returned number.
    if (!info) continue;
    // Adds instead of assigning, because several meshes can be moved by the same bone.
    info.vcount += counts[index]!;
    info.wsum += sums[index]!;
  }
  return moved;
}

/** A skin counts as complete when it moves at least this many bones. */
const fewestInfluencedBones = (bones: number) => Math.max(2, Math.ceil(0.3 * bones));

export function computeSkinReport(): SkinReport {
  const { bones, boneInfo, meshes } = viewerState;
  // `countInfluences` adds to these numbers, so without the reset a second report on the same
  // model would double them.
  for (const info of boneInfo.values()) {
    info.vcount = 0;
    info.wsum = 0;
  }
  const known = new Set(bones);
  const parentedMeshes: { mesh: Mesh; bone: BoneNode }[] = [];
  let totalVerts = 0;
  let skinnedVerts = 0;
  let skinnedMeshCount = 0;
  for (const mesh of meshes) {
    totalVerts += mesh.geometry.getAttribute('position').count;
    if (isWeighted(mesh)) {
      skinnedMeshCount += 1;
      skinnedVerts += countInfluences(mesh);
    } else {
      // A mesh without weights can still follow one bone by hanging under it, which the message
      // mentions by name.
      const bone = parentBoneOf(mesh, known);
      if (bone) parentedMeshes.push({ mesh, bone });
    }
  }
  // Each bone in `bones` must have an entry in `boneInfo`; a missing one would throw here.
  const influenced = bones.filter((bone) => boneInfo.get(bone)!.vcount > 0);
  const influencedBones = influenced.length;
  // The minimum is at least 2, so it is capped at the number of bones; otherwise a rig of one bone
  // could not reach it.
  const fewest = Math.min(bones.length, fewestInfluencedBones(bones.length));
  return {
    totalVerts,
    skinnedVerts,
    skinnedMeshCount,
    influencedBones,
    singleBone: skinnedMeshCount > 0 && influencedBones === 1 ? influenced[0]! : null,
    parentedMeshes,
    needsAutoSkin:
      bones.length > 0 && meshes.length > 0 && (skinnedMeshCount === 0 || influencedBones < fewest),
  };
}

const blenderHint =
  '<b>راه‌حل در بلندر:</b> اول مش و بعد Armature را انتخاب کنید، <kbd>Ctrl+P</kbd> → <i>With Automatic Weights</i> ' +
  '(یا Vertex Group های هم‌نام استخوان‌ها را درست کنید) و در Export گزینه‌ی <i>Skinning</i> فعال باشد. ' +
  'برای تست سریع همین‌جا می‌توانید «اسکین خودکار» را اعمال کنید.';

function describeUnskinned({ parentedMeshes }: SkinReport): string {
  if (parentedMeshes.length === 0) {
    return 'با تست حرکت فقط استخوان‌ها تکان می‌خورند و مش ثابت می‌ماند → ریگ ناقص است.<br>';
  }
  // The set compares the finished names, so a bone with several meshes is named once, in the order
  // of the meshes.
  const names = new Set(parentedMeshes.map(({ bone }) => nameAsCode(nodeNameOf(bone))));
  return (
    `مش فقط به‌عنوان فرزند استخوان ${[...names].join('، ')} پرنت شده → ` +
    'فقط با همان استخوان حرکت می‌کند و بقیه استخوان‌ها روی آن تاثیری ندارند.<br>'
  );
}

/**
 * The first case that fits decides, so the order matters. Automatic skinning comes before the
 * counts, since its approximate weights could otherwise pass for a finished skin. The single bone
 * comes before the minimum, which it would also miss, because it deserves the stronger tone and
 * its own text.
 */
function judgeSkin(report: SkinReport): [Tone, string] {
  const { bones, autoSkin } = viewerState;
  const { skinnedVerts, totalVerts, influencedBones, skinnedMeshCount, singleBone } = report;
  if (bones.length === 0) return ['err', '⚠️ هیچ استخوانی پیدا نشد.'];
  if (autoSkin.active) {
    return [
      'warn',
      `🪄 <b>اسکین خودکار (تقریبی) فعال است:</b> ${skinnedVerts} رأس به ${influencedBones}/${bones.length} استخوان ` +
        'متصل شدند. این وزن‌ها بر اساس فاصله ساخته شده‌اند و فقط برای تست حرکت مناسب‌اند؛ ریگ واقعی را در بلندر بسازید.',
    ];
  }
  if (skinnedMeshCount === 0) {
    return [
      'warn',
      `⚠️ <b>مش به اسکلت اسکین نشده است</b> (SkinnedMesh وجود ندارد). ${describeUnskinned(report)}${blenderHint}`,
    ];
  }
  if (singleBone) {
    return [
      'err',
      `❌ <b>وزن‌دهی انجام نشده.</b> مش SkinnedMesh است اما همه‌ی ${skinnedVerts} رأس فقط به یک استخوان ` +
        `(${nameAsCode(nodeNameOf(singleBone))}) وزن دارند → مش فقط با همان استخوان حرکت می‌کند.<br>${blenderHint}`,
    ];
  }
  // With 20 bones the minimum is ceil(6) = 6, so 5 influenced bones end here and 6 go on to the
  // good verdict.
  if (influencedBones < fewestInfluencedBones(bones.length)) {
    return [
      'warn',
      `⚠️ فقط <b>${influencedBones}</b> از ${bones.length} استخوان روی مش تاثیر دارند ` +
        `(${skinnedVerts}/${totalVerts} رأس وزن دارند). وزن‌دهی ناقص است؛ ` +
        'در درخت استخوان‌ها، استخوان‌های بدون تاثیر با «0» مشخص شده‌اند.',
    ];
  }
  return [
    'ok',
    `✅ SkinnedMesh یافت شد (${skinnedMeshCount} مش) — ${influencedBones}/${bones.length} استخوان روی ` +
      `${skinnedVerts} رأس تاثیر دارند. اگر با تست حرکت، مش همراه استخوان‌ها حرکت کند ریگ درست است.`,
  ];
}

/** Says how the shown model is skinned, and what to do about it. */
export function describeModel(report: SkinReport): { tone: Tone; markup: string } {
  const { bones, boneInfo, meshes, modelMeta } = viewerState;
  // Compares the stored `norm` and not the node's own name, so `knownRigBones` must hold names in
  // that same form.
  const known = bones.filter((bone) => knownRigBones.has(boneInfo.get(bone)!.norm)).length;
  const [tone, verdict] = judgeSkin(report);
  // The label is escaped because it becomes part of the markup. The verdict is markup already,
  // with its bone names passed through `nameAsCode`.
  const lines = [
    `<b>${escapeHtml(modelMeta.label)}</b>`,
    `مش‌ها: ${meshes.length} • استخوان‌ها: ${bones.length} • انیمیشن داخلی: ${modelMeta.animCount}`,
    `استخوان‌های شناخته‌شده‌ی GTA SA: ${known}/${bones.length}`,
    verdict,
  ];
  return { tone, markup: lines.join('<br>') };
}

/** What the selected bone moves. */
export function describeInfluence(bone: BoneNode | null): string {
  const { skinReport, boneInfo } = viewerState;
  const info = bone && boneInfo.get(bone);
  // With no bone selected, no report yet or a bone without an entry, the text stays empty.
  if (!skinReport || !info) return '';
  if (skinReport.skinnedMeshCount === 0) return 'مش اسکین نشده است.';
  if (info.vcount === 0) {
    return '⚠️ این استخوان روی هیچ رأسی تاثیر ندارد — چرخاندنش مش را حرکت نمی‌دهد.';
  }
  // Gives the share in percent with one decimal: a weight sum of 12.34 over 200 vertices is
  // 0.0617, times 1000 rounds to 62, and a tenth of that is 6.2. The `|| 1` avoids a division by
  // zero when no vertex is skinned.
  const share = Math.round((info.wsum / (skinReport.skinnedVerts || 1)) * 1000) / 10;
  return `تاثیر روی مش: ${info.vcount} رأس (${share}٪ از کل وزن‌ها)`;
}
