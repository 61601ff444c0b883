/*
 * Builds the ball's geometry, with three panel colours used twice around it and stored in the
 * vertices.
 */
import { BufferAttribute, Color, SphereGeometry } from 'three';
import { volleyballBody } from '#rules/volleyball/court.ts';

const panelColors = ['#ffbf27', '#197ba4', '#fff9da'].map((color) => new Color(color));
/**
 * A multiple of six, so that panel borders fall on triangle edges.
 */
const meridians = 24;

/** A sphere of six panels. */
export function createBall() {
  const indexed = new SphereGeometry(volleyballBody.ballRadius, meridians, 16);
  // Triangles must not share corners, or colours would blur across the borders.
  const ball = indexed.toNonIndexed();
  const uv = ball.getAttribute('uv');
  const colors = new Float32Array(uv.count * 3);
  for (let corner = 0; corner < uv.count; corner += 1) {
    // All corners of a triangle have the colour of its middle.
    const first = corner - (corner % 3);
    const across = (uv.getX(first) + uv.getX(first + 1) + uv.getX(first + 2)) / 3;
    // A middle at 0.4 of the way around gives panel 2, the third colour.
    panelColors[Math.floor(across * 6) % 3]?.toArray(colors, corner * 3);
  }
  indexed.dispose();
  ball.setAttribute('color', new BufferAttribute(colors, 3));
  return ball;
}
