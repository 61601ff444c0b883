/**
 * Looks up the page's elements once, when the module is first imported, and shares them as one
 * typed object. The helpers box, button, input and select each pass an element class to find, so
 * code that uses controls needs no casts or null checks for them. A wrong id thus fails at import
 * instead of at first use, and the markup must already be in the document by then. The mode
 * buttons are gathered by attribute instead, so an empty list raises no error. This constructor
 * type lets a DOM class be passed as a value and decide the type of the result.
 */
type ElementKind<Element> = abstract new (...args: never[]) => Element;

/** Finds an element of the page; a missing one is a mistake in index.html. */
function find<Element extends HTMLElement>(id: string, kind: ElementKind<Element>): Element {
  const found = document.getElementById(id);
  // An unknown id gives null, and null is no instance of any class, so this one test covers both a
  // missing element and one of the wrong kind, such as a div where an input is expected.
  if (!(found instanceof kind)) throw new Error(`The page has no ${kind.name} #${id}`);
  return found;
}

/**
 * HTMLElement is the base class of the others, so this accepts any HTML tag. It suits elements of
 * which only the text, classes or children matter.
 */
const box = (id: string) => find(id, HTMLElement);
const button = (id: string) => find(id, HTMLButtonElement);
/**
 * Checkboxes, sliders and file fields share this class, and the type attribute is not checked. If
 * a slider became a text field, the lookup would still pass, but valueAsNumber would give NaN.
 */
const input = (id: string) => find(id, HTMLInputElement);
/**
 * The value of a select is a plain string, which is why stepAnimation has to cast that of waveAxis
 * to a BoneAxis.
 */
const select = (id: string) => find(id, HTMLSelectElement);

/** All elements of the page that code reads or changes, by their ids. */
export const controls = {
  fileDrop: box('file-drop'),
  fileInput: input('glb-file-input'),
  urlInput: input('glb-url-input'),
  loadUrl: button('load-url-btn'),
  sampleModel: button('sample-model-btn'),
  gameCharacter: select('game-character'),
  modelStatus: box('model-status'),

  textureCount: box('texture-count'),
  textureEmpty: box('texture-empty'),
  textureList: box('texture-list'),
  textureStatus: box('texture-status'),

  animationClips: box('animation-clips'),
  animationClipsHint: box('animation-clips-hint'),
  modeButtons: [...document.querySelectorAll<HTMLButtonElement>('button[data-mode]')],
  stopAnimation: button('anim-stop-btn'),
  animationSpeed: input('anim-speed'),
  animationSpeedValue: box('anim-speed-val'),
  animationAmplitude: input('anim-amp'),
  animationAmplitudeValue: box('anim-amp-val'),
  waveAxis: select('anim-axis'),

  autoSkin: button('auto-skin-btn'),
  autoSkinRevert: button('auto-skin-revert-btn'),
  autoSkinSharpness: input('auto-skin-sharp'),
  autoSkinSharpnessValue: box('auto-skin-sharp-val'),
  autoSkinAutomatic: input('auto-skin-auto'),
  fixLimbs: button('fix-limb-btn'),
  autoSkinState: box('auto-skin-state'),

  showMesh: input('show-mesh'),
  xray: input('xray-mesh'),
  numberedOverlay: input('numbered-aqua-xray'),
  numberedOverlayStatus: box('numbered-aqua-status'),
  wireframe: input('wireframe-mesh'),
  showSkeleton: input('show-skeleton'),
  showGrid: input('show-grid'),
  boneSize: input('bone-size'),
  zoomSpeed: input('zoom-speed'),
  zoomSpeedValue: box('zoom-speed-val'),
  moveSpeed: input('move-speed'),
  moveSpeedValue: box('move-speed-val'),

  selectedBoneName: box('selected-bone-name'),
  selectedBoneInfluence: box('selected-bone-influence'),
  showGizmo: input('show-gizmo'),
  rotation: { x: input('rot-x'), y: input('rot-y'), z: input('rot-z') },
  rotationValue: { x: box('rot-x-val'), y: box('rot-y-val'), z: box('rot-z-val') },
  resetBone: button('reset-bone-btn'),

  exportBake: input('export-bake'),
  exportOwnClips: input('export-orig-anims'),
  exportGlb: button('export-glb-btn'),
  exportState: box('export-state'),
  saveGameFile: button('save-game-file-btn'),
  saveGameFileState: box('save-game-file-state'),

  boneCount: box('bone-count'),
  boneTree: box('bone-tree'),

  viewport: box('viewport'),
  stage: find('stage', HTMLCanvasElement),
  frameRate: box('hud-fps'),
  animationState: box('hud-anim'),
  orthographic: input('ortho-toggle'),
  weightPaint: input('weight-paint'),
  weightPaintLegend: box('wp-legend'),
  weightTool: input('vertex-edit'),
  weightToolPanel: box('vertex-tools'),
  weightModeBrush: button('weight-mode-brush'),
  weightModeVertex: button('weight-mode-vertex'),
  brushSettings: box('weight-brush-settings'),
  brushRadius: input('weight-brush-radius'),
  brushRadiusValue: box('weight-brush-radius-value'),
  weightAdd: button('weight-add'),
  weightSubtract: button('weight-subtract'),
  weightStep: input('weight-step'),
  weightUndo: button('weight-undo'),
  weightToolStatus: box('vertex-edit-status'),
  showBoneNames: input('show-bone-names'),
  gizmoWorld: input('gizmo-world'),
  dropHint: box('drop-hint'),
  loading: box('loading'),
  loadingText: box('loading-text'),
  boneLabels: box('bone-labels'),
  brushCursor: box('weight-brush-cursor'),
};
