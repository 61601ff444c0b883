/**
 * Colours of the bubbles, by whether the message is the reader's own. The bubble and its tail read
 * the same side; tailFill is a single colour because an SVG fill cannot take a CSS gradient.
 */
export const chatBubbleColors = {
  mine: {
    background: 'linear-gradient(135deg, #227cf4, #0652d3)',
    border: '#2a9cfa',
    tailFill: '#0652d3',
    text: '#ffffff',
    timeText: 'rgb(255 255 255 / 0.8)',
    innerShadow: 'inset 0 -4px rgb(0 0 0 / 0.2)',
    outerShadow: '0 4px rgb(0 0 0 / 0.15)',
    replyBg: 'rgb(255 255 255 / 0.18)',
    replyBorder: 'rgb(255 255 255 / 0.55)',
  },
  other: {
    background: 'linear-gradient(135deg, #e9f5fd, #adcaea)',
    border: '#3a3a3a',
    tailFill: '#d4e6f6',
    text: '#1f2937',
    timeText: 'rgb(31 41 55 / 0.45)',
    innerShadow: 'inset 0 -4px rgb(0 0 0 / 0.08)',
    outerShadow: '0 4px rgb(0 0 0 / 0.1)',
    replyBg: 'rgb(15 23 42 / 0.08)',
    replyBorder: 'rgb(15 23 42 / 0.35)',
  },
} as const;
