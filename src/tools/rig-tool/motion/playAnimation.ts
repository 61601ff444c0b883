/*
 * Plays the game's clips and the computed test motions on the shown model. `buildAnimationButtons`
 * runs for a new model and lets `prepareClips` choose how clips reach it: through a mixer on the
 * model itself or through a driver that follows the game rig. Where neither exists, `playClip`
 * opens a rig preview. Both kinds of motion start in `playAnimation`, which records them in
 * `viewerState`. `keepAnimation` and `resumeAnimation` carry a running motion over to the next
 * model.
 */
import { type AnimationClip, AnimationMixer, LoopOnce, LoopRepeat } from 'three';
import { createRetargetDriver } from '#board-kit/rig/retargetDriver.ts';
import { discoverBones } from '../loading/discoverBones.ts';
import { controls } from '../page/controls.ts';
import { makeElement } from '../page/makeElement.ts';
import { wireReadout } from '../page/wireReadout.ts';
import { retargetBoneName } from '../skeleton/boneNames.ts';
import { resetBonesToRest } from '../skeleton/bonePose.ts';
import { selectBone } from '../skeleton/boneSelection.ts';
import { nodeNameOf } from '../skeleton/bones.ts';
import { type AnimationMode, viewerState } from '../state.ts';
import { animationModes, isAnimationMode } from './animationModes.ts';
import { createRigPreview, setClipsHint } from './rigPreview.ts';
import { stepAnimation } from './stepAnimation.ts';
import { showAnimationState, stopAnimation } from './stopAnimation.ts';

/** These clips hold their last pose, in which the gun has changed its place. */
const clipsPlayedOnce = ['PickUpGun', 'PutDownGun', 'ShootSelf'];

/**
 * The whole name must match, in upper or lower case: "Reset" does, "RestArm" does not.
 */
const isRestClip = ({ name }: AnimationClip) => /^(rest|reset)$/i.test(name);

const labelOf = ({ name }: AnimationClip, index: number) => name || `انیمیشن ${index + 1}`;

/** The game's own character plays its clips directly, others follow it. */
function prepareClips() {
  const state = viewerState;
  const { model, gameRig, gameAnimations } = state;
  // Cleared before the early return, so that a mixer of the previous model cannot be used on the
  // new one.
  state.clipMixer = null;
  state.clipRetargeter = null;
  if (!model || !gameRig || !gameAnimations) return;
  // Compares the arrays themselves: the same array means that the clips belong to this very model,
  // so nothing has to be transferred.
  if (state.gltfAnimations === gameAnimations) {
    state.clipMixer = new AnimationMixer(model);
    return;
  }
  const rests = new Map(
    [...state.boneInfo].map(([bone, { restWorldPos, restWorldQ, restPos }]) => [
      bone,
      { worldPosition: restWorldPos, worldQuaternion: restWorldQ, position: restPos },
    ]),
  );
  // Bones are paired by these converted names, so differently named skeletons can still match.
  const nameOf = (bone: (typeof state.bones)[number]) => retargetBoneName(nodeNameOf(bone));
  state.clipRetargeter = createRetargetDriver(gameRig, discoverBones(gameRig), state.bones, rests, nameOf);
}

function clipsHint(): string {
  const { gameAnimations, gameAnimationsFailed } = viewerState;
  if (gameAnimations) return gameAnimations.length > 0 ? '' : 'فایل کاراکتر اصلی انیمیشنی ندارد.';
  return gameAnimationsFailed
    ? 'بارگذاری انیمیشن‌ها انجام نشد. برای تلاش دوباره «کاراکتر اصلی بازی» را باز کنید.'
    : 'در حال بارگذاری انیمیشن‌ها…';
}

/** Lists the game's clips for the new model. */
export function buildAnimationButtons() {
  // Has to come before a button can be clicked, as `playClip` chooses its mixer from what is
  // prepared here.
  prepareClips();
  const clips = viewerState.gameAnimations ?? [];
  controls.animationClips.replaceChildren(
    ...clips.map((clip, index) => {
      const button = makeElement('button', '', {
        type: 'button',
        dir: 'auto',
        textContent: labelOf(clip, index),
        ariaPressed: 'false',
      });
      button.addEventListener('click', () => playAnimation(clip));
      return button;
    }),
  );
  setClipsHint(clipsHint());
  // Clips alone keep the button enabled, because a model without bones can still have them played
  // in the rig preview.
  controls.stopAnimation.disabled = viewerState.bones.length === 0 && clips.length === 0;
}

function playClip(clip: AnimationClip, index: number, start: number) {
  const state = viewerState;
  const mixer = state.clipMixer ?? state.clipRetargeter?.mixer ?? createRigPreview(state.gameRig!);
  // A mixer returns the same action for a clip it has played before, so it is reset. This sets the
  // time to 0, which is why the start time is assigned afterwards.
  const action = mixer.clipAction(clip).reset();
  const isPlayedOnce = clipsPlayedOnce.includes(clip.name);
  action.setLoop(isPlayedOnce ? LoopOnce : LoopRepeat, isPlayedOnce ? 1 : Number.POSITIVE_INFINITY);
  // Without this the pose would fall back as soon as the single run ends.
  action.clampWhenFinished = isPlayedOnce;
  // A time kept from a longer clip stops at the end: a start of 3 in a clip of 2 seconds becomes
  // 2.
  action.time = Math.min(start, clip.duration);
  action.play();
  // An update by 0 applies the pose at once without moving the time, so the rotations can be read
  // as the standing pose. With a rig preview the clip moves the preview and not these bones, so
  // nothing is recorded.
  if (isRestClip(clip) && !state.rigPreview) {
    (state.clipRetargeter ?? mixer).update(0);
    state.staticPoseRotations = new Map(state.bones.map((bone) => [bone, bone.quaternion.clone()]));
  }
  showAnimationState(labelOf(clip, index));
}

/** Starts a test motion, or a clip at a time in seconds. */
export function playAnimation(target: AnimationMode | AnimationClip, start = 0) {
  const state = viewerState;
  const isMode = typeof target === 'string';
  const clipIndex = isMode ? -1 : (state.gameAnimations ?? []).indexOf(target);
  // Test motions need bones and a known name. A clip must be an element of the loaded list; a copy
  // with the same name is refused.
  if (isMode ? state.bones.length === 0 || !isAnimationMode(target) : clipIndex < 0) return;
  // Test motions blend into each other.
  if (!isMode || (state.animMode && typeof state.animMode !== 'string')) stopAnimation(true);
  // "wave" leaves the hips alone, which may still be posed by "sit" or "lie".
  if (target === 'wave') resetBonesToRest();
  selectBone(null);
  state.animMode = target;
  state.animTime = 0;
  state.animElapsed = 0;
  if (isMode) showAnimationState(animationModes[target].label);
  else playClip(target, clipIndex, start);
}

/** Holds the standing pose of the game's characters. */
export function playRestClip() {
  const { gameAnimations, clipMixer, clipRetargeter } = viewerState;
  const clip = gameAnimations?.find(isRestClip);
  // Does nothing where a rig preview would be needed, since the model itself would not take the
  // pose.
  if (clip && (clipMixer || clipRetargeter)) playAnimation(clip);
}

/** The running animation, if any, and its times, to continue it on the next model. */
interface KeptAnimation {
  mode: AnimationMode | AnimationClip | null;
  clipTime: number;
  animTime: number;
  animElapsed: number;
}

/**
 * Must be called while the old mixers are still in the state, because a clip's time is kept in its
 * action. Test motions use `animTime` and `animElapsed` instead, so their `clipTime` is 0.
 */
export function keepAnimation(): KeptAnimation {
  const { animMode: mode, animTime, animElapsed, rigPreview, clipRetargeter, clipMixer } = viewerState;
  // An open rig preview comes first, as it is then the one that plays the clip.
  const mixer = rigPreview?.mixer ?? clipRetargeter?.mixer ?? clipMixer;
  const clipTime = mode && typeof mode !== 'string' ? (mixer?.existingAction(mode)?.time ?? 0) : 0;
  return { mode, clipTime, animTime, animElapsed };
}

export function resumeAnimation({ mode, clipTime, animTime, animElapsed }: KeptAnimation) {
  if (!mode) return;
  if (typeof mode !== 'string') {
    const clips = viewerState.gameAnimations ?? [];
    // Clips loaded again are new objects, so the name serves when the object itself is no longer
    // in the list. If neither is found, nothing is resumed.
    const clip = clips.includes(mode) ? mode : clips.find(({ name }) => name === mode.name);
    if (clip) playAnimation(clip, clipTime);
    return;
  }
  playAnimation(mode);
  // `playAnimation` refuses a test motion on a model without bones; the old times must not be
  // written then.
  if (viewerState.animMode !== mode) return;
  // Comes after `playAnimation`, which sets both times to 0. The step of 0 then shows the pose
  // without waiting for the next frame.
  Object.assign(viewerState, { animTime, animElapsed });
  stepAnimation(0);
}

export function wireAnimations() {
  for (const button of controls.modeButtons) {
    button.addEventListener('click', () => {
      // The mode comes from a plain attribute of the page, so it is checked before use; an unknown
      // value is ignored.
      if (isAnimationMode(button.dataset.mode)) playAnimation(button.dataset.mode);
    });
  }
  controls.stopAnimation.addEventListener('click', () => stopAnimation(true));
  wireReadout(controls.animationSpeed, controls.animationSpeedValue, 1);
  wireReadout(controls.animationAmplitude, controls.animationAmplitudeValue, 2);
}
