import { type FootballPitchLayout, footballPitchLayout } from '#cosmetics/footballArt.ts';
import {
  footballGoalDepth,
  footballGoalWidth,
  footballPitchHeight,
  footballPitchWidth,
} from '#rules/football/pitch.ts';
import { clamp } from '#rules/plane.ts';

export interface Point {
  x: number;
  y: number;
}

export interface Box extends Point {
  w: number;
  h: number;
}

/** Where the pitch lies on the canvas, in canvas pixels. */
export interface PitchView {
  w: number;
  h: number;
  /** Canvas pixels per CSS pixel. */
  unit: number;
  /** Canvas pixels per pitch unit. */
  scaleX: number;
  scaleY: number;
  /** Mean of both. */
  scale: number;
  /** Upper left corner of the pitch. */
  ox: number;
  oy: number;
  /** The whole picture, whose top and bottom may lie outside the canvas. */
  picture: Box;
  /** The viewer plays "away" and sees everything that moves turned by half a turn. */
  isTurned: boolean;
}

/** The picture fills the canvas's width and is centred vertically. */
export function createPitchView(
  w: number,
  h: number,
  unit: number,
  isTurned = false,
  { nativeW, nativeH, uv }: FootballPitchLayout = footballPitchLayout(),
): PitchView {
  const pictureHeight = (nativeH * w) / nativeW;
  const picture = { x: 0, y: (h - pictureHeight) / 2, w, h: pictureHeight };
  const scaleX = ((uv.u1 - uv.u0) * w) / footballPitchWidth;
  const scaleY = ((uv.v1 - uv.v0) * pictureHeight) / footballPitchHeight;
  return {
    w,
    h,
    unit,
    scaleX,
    scaleY,
    scale: (scaleX + scaleY) / 2,
    ox: uv.u0 * w,
    oy: picture.y + uv.v0 * pictureHeight,
    picture,
    isTurned,
  };
}

const turn = ({ x, y }: Point): Point => ({ x: footballPitchWidth - x, y: footballPitchHeight - y });

export function toCanvas(view: PitchView, point: Point): Point {
  const { x, y } = view.isTurned ? turn(point) : point;
  return { x: view.ox + x * view.scaleX, y: view.oy + y * view.scaleY };
}

export function toPitch(view: PitchView, { x, y }: Point): Point {
  const point = { x: (x - view.ox) / view.scaleX, y: (y - view.oy) / view.scaleY };
  return view.isTurned ? turn(point) : point;
}

/** A direction on the pitch as one on the canvas. */
export function toCanvasDirection({ isTurned, scaleX, scaleY }: PitchView, { x, y }: Point): Point {
  const sign = isTurned ? -1 : 1;
  return { x: sign * x * scaleX, y: sign * y * scaleY };
}

/** Pixels of the goals' pictures. `line`: height of the goal line. */
const goalPicture = { w: 394, h: 120, middle: 198, mouth: 280, depth: 69, line: { top: 86, bottom: 28 } };

/** The goals are pictures over the pitch, as their nets cover ball and discs. */
export function goalBox(view: PitchView, end: 'top' | 'bottom'): Box {
  const factorX = (footballGoalWidth * view.scaleX) / goalPicture.mouth;
  const factorY = (footballGoalDepth * view.scaleY) / goalPicture.depth;
  const line = view.oy + (end === 'top' ? 0 : footballPitchHeight * view.scaleY);
  return {
    x: view.ox + (footballPitchWidth / 2) * view.scaleX - goalPicture.middle * factorX,
    y: line - goalPicture.line[end] * factorY,
    w: goalPicture.w * factorX,
    h: goalPicture.h * factorY,
  };
}

/** The nearest centre for a zoomed view that shows nothing beside the picture. */
export function clampFocus({ w, h, picture }: PitchView, focus: Point, zoom: number): Point {
  const within = (value: number, visible: number, start: number, length: number) =>
    visible > length ? start + length / 2 : clamp(value, start + visible / 2, start + length - visible / 2);
  return {
    x: within(focus.x, w / zoom, picture.x, picture.w),
    y: within(focus.y, h / zoom, picture.y, picture.h),
  };
}
