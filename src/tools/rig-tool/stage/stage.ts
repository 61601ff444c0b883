/*
 * Builds the renderer, scene, cameras, orbit controls and rotation gizmo once, when the module is
 * first imported, so the canvas in controls must exist by then. The other stage modules share
 * these objects. Which camera is in use is stored in orbit.object alone, and activeCamera reads it
 * from there.
 */
import {
  AxesHelper,
  DirectionalLight,
  GridHelper,
  HemisphereLight,
  OrthographicCamera,
  PerspectiveCamera,
  Scene,
  WebGLRenderer,
} from 'three';
import { OrbitControls } from 'three/addons/controls/OrbitControls.js';
import { TransformControls } from 'three/addons/controls/TransformControls.js';
import { controls } from '../page/controls.ts';

export const renderer = new WebGLRenderer({ canvas: controls.stage, antialias: true, alpha: true });
// A screen with ratio 3 would otherwise need 9 pixels for each CSS pixel instead of 4.
renderer.setPixelRatio(Math.min(window.devicePixelRatio, 2));

export const scene = new Scene();

export const perspectiveCamera = new PerspectiveCamera(45, 1, 0.01, 1000);
perspectiveCamera.position.set(2.5, 1.6, 3.5);
/**
 * The negative near plane keeps things visible that lie up to 100 units behind the camera.
 */
export const orthographicCamera = new OrthographicCamera(-1, 1, 1, -1, -100, 1000);

export const orbit = new OrbitControls<PerspectiveCamera | OrthographicCamera>(
  perspectiveCamera,
  controls.stage,
);
orbit.enableDamping = true;
orbit.dampingFactor = 0.08;
orbit.target.set(0, 0.9, 0);
// These distances hold until frameModel derives new ones from the model's height.
orbit.minDistance = 0.4;
orbit.maxDistance = 9;
// The zoom limits act on the orthographic camera only.
orbit.minZoom = 0.2;
orbit.maxZoom = 5;
orbit.zoomSpeed = 0.5;

/** Turns the selected bone. */
export const gizmo = new TransformControls(perspectiveCamera, controls.stage);
gizmo.setMode('rotate');
gizmo.setSpace('local');
gizmo.setSize(0.85);
// The handle for free rotation would cover neighbouring joints.
gizmo.showXYZE = false;
gizmo.setColors(0xff6b74, 0x7fdc6a, 0x6ab1ff, 0xffffff);
scene.add(gizmo.getHelper());

/** The camera in use: the orbit controls, the gizmo, picking and labels follow it. */
export const activeCamera = () => orbit.object;

const sun = new DirectionalLight(0xffffff, 1.6);
sun.position.set(3, 6, 4);
const backLight = new DirectionalLight(0x8899ff, 0.5);
backLight.position.set(-4, 3, -4);
scene.add(new HemisphereLight(0xffffff, 0x404040, 1.2), sun, backLight);

/**
 * 20 divisions over 10 units make cells of 0.5.
 */
export const groundMarks = [new GridHelper(10, 20, 0x555555, 0x353535), new AxesHelper(0.5)];
scene.add(...groundMarks);

/** Place of a pointer on the canvas, in pixels. */
export function placeOnStage({ clientX, clientY }: { clientX: number; clientY: number }) {
  const { left, top } = controls.stage.getBoundingClientRect();
  return { x: clientX - left, y: clientY - top };
}
