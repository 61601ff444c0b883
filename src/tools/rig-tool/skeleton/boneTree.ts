/*
 * Builds the bone tree as nested lists and marks the selected bone in it. Rendering replaces the
 * whole content from viewerState; collapsed branches survive this because they are remembered by
 * bone and not by element. Selecting a bone opens the branches around its row for the moment
 * without changing what is remembered. Rows are found by the bone index in their data attribute,
 * which the click handler of the selection reads too.
 */
import { MathUtils } from 'three';
import { controls } from '../page/controls.ts';
import { makeElement, makeIcon } from '../page/makeElement.ts';
import { type BoneNode, viewerState } from '../state.ts';
import { isRootLikeBone, nodeNameOf } from './bones.ts';

/** Collapsed bones; they stay collapsed when the tree is rebuilt. */
const closedBones = new WeakSet<BoneNode>();

/**
 * Changes only the view; the caller decides whether closedBones follows. The item needs its own
 * list, and its row must come before that list, since querySelector takes the first toggle it
 * meets.
 */
function showBranch(item: HTMLElement, isOpen: boolean) {
  const toggle = item.querySelector('.toggle')!;
  toggle.textContent = isOpen ? '▼' : '▶';
  toggle.setAttribute('aria-expanded', String(isOpen));
  item.querySelector('ul')!.hidden = !isOpen;
}

function makeToggle(bone: BoneNode, item: HTMLElement): HTMLElement {
  const toggle = makeElement('button', 'toggle', { type: 'button', ariaLabel: 'باز و بسته کردن شاخه' });
  toggle.addEventListener('click', (event) => {
    // A click that reaches the tree selects the row's bone, and folding a branch should not.
    event.stopPropagation();
    // A collapsed branch is shown open while the selected bone lies in it.
    const isOpen = toggle.getAttribute('aria-expanded') === 'false';
    if (isOpen) closedBones.delete(bone);
    else closedBones.add(bone);
    showBranch(item, isOpen);
  });
  return toggle;
}

function makeBadge(vertices: number): HTMLElement {
  const title =
    vertices === 0
      ? 'این استخوان روی هیچ رأسی تاثیر ندارد (وزن ندارد)'
      : `${vertices} رأس تحت تاثیر این استخوان`;
  const badge = makeElement('span', 'w-badge', { textContent: String(vertices), title });
  badge.classList.toggle('none', vertices === 0);
  return badge;
}

/**
 * With null it gives the bones that have no bone above them. Each bone in viewerState.bones needs
 * an entry in boneInfo.
 */
const childrenOf = (parent: BoneNode | null): BoneNode[] =>
  viewerState.bones.filter((bone) => viewerState.boneInfo.get(bone)!.parentBone === parent);

function makeBranch(bone: BoneNode): HTMLElement {
  const { boneInfo, skinReport } = viewerState;
  const { index, vcount } = boneInfo.get(bone)!;
  const children = childrenOf(bone);
  const item = makeElement('li');
  const row = makeElement('div', 'bone-row');
  row.dataset.bone = String(index);
  const name = makeElement('button', 'bone-name', { type: 'button' });
  name.append(makeIcon('bone'), makeElement('span', '', { textContent: nodeNameOf(bone) || '(بدون نام)' }));
  row.append(children.length > 0 ? makeToggle(bone, item) : makeElement('span', 'toggle'), name);
  // Without a skinned mesh each badge would read 0 and each row would look like a bone lacking
  // weights.
  if (skinReport && skinReport.skinnedMeshCount > 0) {
    row.append(makeBadge(vcount));
    row.classList.toggle('no-influence', vcount === 0);
  }
  item.append(row);
  if (children.length > 0) {
    const list = makeElement('ul');
    list.append(...children.map(makeBranch));
    item.append(list);
    // Must follow the append, because showBranch looks for the list inside the item.
    showBranch(item, !closedBones.has(bone));
  }
  return item;
}

/** Top rows of the tree: root-like bones are replaced by their children. */
const topBones = (parent: BoneNode | null = null): BoneNode[] =>
  childrenOf(parent).flatMap((bone) => (isRootLikeBone(bone) ? topBones(bone) : [bone]));

const rowOf = (bone: BoneNode | null) => {
  // No selection gives the index null, and the selector for "null" matches no row.
  const index = bone && viewerState.boneInfo.get(bone)?.index;
  return controls.boneTree.querySelector<HTMLElement>(`.bone-row[data-bone="${index}"]`);
};

function markSelectedRow(): HTMLElement | null {
  for (const row of controls.boneTree.querySelectorAll('.selected')) row.classList.remove('selected');
  const selected = rowOf(viewerState.selectedBone);
  selected?.classList.add('selected');
  return selected;
}

/** Marks the selected bone's row and scrolls the tree to it, without scrolling the panel. */
export function showSelectedRow() {
  const row = markSelectedRow();
  if (!row) return;
  const { boneTree } = controls;
  // Opens each closed list from the row outwards. This has to precede the measuring below, as
  // elements in a hidden list have no layout and report an offset of 0.
  for (let list = row.closest('ul'); list; list = list.parentElement?.closest('ul') ?? null) {
    const item = list.closest('li');
    if (list.hidden && item) showBranch(item, true);
  }
  // Scrolls no farther than needed. For a row at 500 of height 20 in a tree 200 high, the range is
  // 320 to 500: a position of 100 moves to 320, and 400 stays. This relies on the tree being the
  // row's offset parent.
  const lowest = row.offsetTop + row.offsetHeight - boneTree.clientHeight;
  boneTree.scrollTop = MathUtils.clamp(boneTree.scrollTop, lowest, row.offsetTop);
}

export function renderBoneTree() {
  const { bones } = viewerState;
  const { boneTree, boneCount } = controls;
  // Root-like bones are left out of the number wherever they stand in the hierarchy.
  boneCount.textContent = String(bones.filter((bone) => !isRootLikeBone(bone)).length);
  if (bones.length === 0) {
    const hint = makeElement('p', 'hint', { dir: 'rtl', textContent: 'استخوانی در این مدل پیدا نشد.' });
    boneTree.replaceChildren(hint);
    return;
  }
  const list = makeElement('ul');
  // Only the top is stripped: Root, Pelvis, Spine starts with Spine, but a root-like bone below an
  // ordinary one still gets a row.
  list.append(...topBones().map(makeBranch));
  boneTree.replaceChildren(list);
  // The new rows carry no mark yet. The scroll position and closed branches are left alone here,
  // unlike in showSelectedRow.
  markSelectedRow();
}
