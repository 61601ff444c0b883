import { createStore } from 'zustand/vanilla';

interface BoardLoadState {
  /** Number of the current board load; 0 outside a match. */
  loadId: number;
  /** Number of the last load that was ready. */
  readyLoadId: number;
  /** The frame rate still has to be measured before the board counts as ready. */
  graphicsProbePending: boolean;
}

const noLoad: BoardLoadState = { loadId: 0, readyLoadId: 0, graphicsProbePending: false };

/** Loading state of the board. Football and 3D matches start only once their board renders. */
export const boardLoadStore = createStore<BoardLoadState>()(() => noLoad);

export const isBoardReady = ({ loadId, readyLoadId }: BoardLoadState = boardLoadStore.getState()) =>
  loadId > 0 && readyLoadId === loadId;

export function beginBoardLoad() {
  const { loadId } = boardLoadStore.getState();
  boardLoadStore.setState({ loadId: loadId + 1, graphicsProbePending: false });
}

export function beginGraphicsProbe() {
  boardLoadStore.setState({ graphicsProbePending: true, readyLoadId: 0 });
}

export function finishGraphicsProbe() {
  boardLoadStore.setState({ graphicsProbePending: false });
}

export function markBoardReady() {
  const { loadId } = boardLoadStore.getState();
  boardLoadStore.setState({ readyLoadId: loadId, graphicsProbePending: false });
}

export const resetBoardReady = () => boardLoadStore.setState(noLoad);
