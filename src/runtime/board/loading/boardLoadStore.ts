import { createStore } from 'zustand/vanilla';

interface BoardLoadState {
  /** Number of the current board load; 0 while no match is shown. */
  loadId: number;
  /** The load that last counted as ready. */
  readyLoadId: number;
  /** The board must still show how fast it draws before it counts as ready. */
  graphicsProbePending: boolean;
}

const noLoad: BoardLoadState = { loadId: 0, readyLoadId: 0, graphicsProbePending: false };

/** Football and 3D matches begin only once their board draws. */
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
