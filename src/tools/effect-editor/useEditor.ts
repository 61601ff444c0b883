/*
 * Connects React components to the editor store.
 */
import { useStore } from 'zustand';
import { type EffectEditorState, editorStore } from './document/editor.ts';

/**
 * Renders the component again when the selected value changes by `Object.is`.
 */
export const useEditor = <Value>(select: (state: EffectEditorState) => Value): Value =>
  useStore(editorStore, select);
