/*
 * Connects React Flow to the editor's store. Nodes and edges come in through `useBoardGraph`, and
 * changes, connections and selections go back out as store actions. Clicks, right clicks, drops
 * and unfinished connections are translated into a menu to open or a node to add. The handlers
 * that need no hook stand outside the component and so keep their identity between renders.
 */
import {
  Background,
  BackgroundVariant,
  ConnectionLineType,
  Controls,
  type Edge,
  MiniMap,
  type OnConnectEnd,
  type OnSelectionChangeFunc,
  ReactFlow,
  SelectionMode,
  useReactFlow,
} from '@xyflow/react';
import { type DragEvent, type MouseEvent, type ReactNode, useState } from 'react';
import { hasInput, isKnownNodeKind } from '#rules/bot-flow/nodes.ts';
import { flowHandles } from '#rules/bot-flow/vocabulary.ts';
import { flowNodeTypes } from '../cards/flowNodeTypes.ts';
import { type CanvasEdge, type CanvasNode, edgeLook, flowGridSize } from '../store/canvasElements.ts';
import { flowEditorStore } from '../store/flowEditorStore.ts';
import { AddNodeMenu } from './AddNodeMenu.tsx';
import { CanvasMenus } from './CanvasMenus.tsx';
import { openPaneAddMenu } from './openPaneAddMenu.ts';
import { useBoardGraph } from './useBoardGraph.ts';
import './flow.css';

/** What the palette puts into a drag: the kind of the node. */
const dragType = 'application/x-bot-node';

/**
 * Used for its actions alone. State that changes is read through a fresh `getState()`, because
 * this snapshot keeps its old values.
 */
const store = flowEditorStore.getState();
/**
 * This and the objects below are made once, so that React Flow doesn't get new props at each
 * render.
 */
const snapGrid: [number, number] = [flowGridSize, flowGridSize];
/**
 * The left button stays free for drawing the selection rectangle. The right one also opens menus,
 * and `useRightButton` tells its clicks from its pans.
 */
const rightButton = [2];
const fitViewOptions = { maxZoom: 1 };
const proOptions = { hideAttribution: true };
const persianLabels = {
  'controls.ariaLabel': 'نمای بوم',
  'controls.zoomIn.ariaLabel': 'بزرگ‌تر',
  'controls.zoomOut.ariaLabel': 'کوچک‌تر',
  'controls.fitView.ariaLabel': 'نمایش همه',
  'controls.interactive.ariaLabel': 'قفل ویرایش',
  'minimap.ariaLabel': 'نقشهٔ کوچک',
};

/** Phones have no room for the usual size. */
const miniMapSize = () => (window.innerWidth < 640 ? { width: 110, height: 80 } : {});

/**
 * Looks at the target alone: it must be in the store and of a kind that accepts an input. The
 * result reaches `offerNextNode` as `isValid`, so a drag dropped on a refused target opens the add
 * menu.
 */
function canConnect({ target }: { target: string }) {
  const node = flowEditorStore.getState().nodes.find(({ id }) => id === target);
  return node !== undefined && hasInput(node.type);
}

const followSelection: OnSelectionChangeFunc<CanvasNode, CanvasEdge> = ({ nodes, edges }) => {
  // A node goes before an edge: with nodes n1 and n2 and edge e1 selected, the id is n1. An empty
  // selection gives null.
  const id = nodes[0]?.id ?? edges[0]?.id ?? null;
  // Skipped when the store already has this id, as after a selection that began there.
  if (id !== flowEditorStore.getState().selectedId) store.setSelectedId(id);
};

/** Offers the next node where a drag from an output has found none. */
const offerNextNode: OnConnectEnd = (event, { isValid, fromNode, fromHandle }) => {
  // Narrows the handle's id, a plain string or null, to a known output; anything else becomes
  // undefined and opens no menu.
  const sourceHandle = flowHandles.find((handle) => handle === fromHandle?.id);
  if (isValid || !fromNode || fromHandle?.type !== 'source' || !sourceHandle) return;
  // When a touch ends, the lifted finger is listed in `changedTouches` only; a mouse event carries
  // the point itself.
  const point = 'changedTouches' in event ? event.changedTouches[0] : event;
  if (!point) return;
  const { clientX: x, clientY: y } = point;
  store.openAddMenu({ sourceId: fromNode.id, sourceHandle, x, y, triggersOnly: false });
};

function openNodeMenu({ clientX: x, clientY: y }: MouseEvent, { id, selected }: CanvasNode) {
  // The menu's entries act on the selection, so a node outside of it replaces it first. A node
  // already selected keeps its companions, and the entries then apply to them all.
  if (!selected) store.selectNodeIds([id]);
  store.openContextMenu({ kind: 'node', id, x, y });
}

function openEdgeMenu({ clientX: x, clientY: y }: MouseEvent, { id, selected }: Edge) {
  // An edge selected together with nodes stands for the whole selection. Otherwise the menu is for
  // this edge alone and deletes it by its id, selected or not.
  const isInSelection = selected && flowEditorStore.getState().nodes.some((node) => node.selected);
  store.openContextMenu(isInSelection ? { kind: 'selection', x, y } : { kind: 'edge', id, x, y });
}

const openSelectionMenu = ({ clientX: x, clientY: y }: MouseEvent) =>
  store.openContextMenu({ kind: 'selection', x, y });

const openAddMenuAt = ({ clientX, clientY }: MouseEvent) => openPaneAddMenu(clientX, clientY);

function acceptNode(event: DragEvent) {
  // Browsers hide the data of a drag until the drop, so only its type can be checked here; the
  // kind itself is checked in `dropNode`.
  if (!event.dataTransfer.types.includes(dragType)) return;
  // Without this the browser refuses the drop and `onDrop` never runs.
  event.preventDefault();
  event.dataTransfer.dropEffect = 'copy';
}

interface FlowCanvasProps {
  /** Shown over the graph; may use the canvas's hooks. */
  children?: ReactNode;
}

/** The graph of the active board. Must stand inside a `ReactFlowProvider`. */
export function FlowCanvas({ children }: FlowCanvasProps) {
  const { nodes, edges } = useBoardGraph();
  const { screenToFlowPosition } = useReactFlow();
  /** Fingers pan where the mouse draws a selection rectangle. */
  const [isTouch, setIsTouch] = useState(false);

  function dropNode(event: DragEvent) {
    const kind = event.dataTransfer.getData(dragType);
    // Narrows the dragged text to a node kind. A drag that carries none is left to the browser,
    // since the event isn't prevented.
    if (!isKnownNodeKind(kind)) return;
    event.preventDefault();
    // The event has window coordinates, while a node's position is in the flow's own, which depend
    // on pan and zoom.
    store.addNode(kind, screenToFlowPosition({ x: event.clientX, y: event.clientY }));
  }

  // React Flow's own delete key is off because `useEditorKeys` deletes through the store; a second
  // handler would act on the same press. The touch flag turns the selection rectangle off, so that
  // a finger's drag is free to pan.
  return (
    <ReactFlow<CanvasNode, CanvasEdge>
      nodes={nodes}
      edges={edges}
      nodeTypes={flowNodeTypes}
      onNodesChange={store.onNodesChange}
      onEdgesChange={store.onEdgesChange}
      onConnect={store.onConnect}
      onConnectEnd={offerNextNode}
      isValidConnection={canConnect}
      onSelectionChange={followSelection}
      onNodeContextMenu={openNodeMenu}
      onEdgeContextMenu={openEdgeMenu}
      onSelectionContextMenu={openSelectionMenu}
      onPaneClick={openAddMenuAt}
      onDragOver={acceptNode}
      onDrop={dropNode}
      onPointerEnter={({ pointerType }) => setIsTouch(pointerType === 'touch')}
      defaultEdgeOptions={edgeLook}
      connectionLineType={ConnectionLineType.SmoothStep}
      connectionLineStyle={edgeLook.style}
      forceColorMode="dark"
      snapToGrid
      snapGrid={snapGrid}
      minZoom={0.25}
      maxZoom={2}
      zoomOnDoubleClick={false}
      panOnDrag={rightButton}
      panActivationKeyCode={null}
      selectionOnDrag={!isTouch}
      selectionMode={SelectionMode.Partial}
      selectionKeyCode={null}
      multiSelectionKeyCode="Shift"
      paneDragThreshold={6}
      deleteKeyCode={null}
      fitView
      fitViewOptions={fitViewOptions}
      onlyRenderVisibleElements
      proOptions={proOptions}
      ariaLabelConfig={persianLabels}
    >
      <Background variant={BackgroundVariant.Lines} gap={flowGridSize} color="#2b303b" bgColor="#171a21" />
      <MiniMap
        {...miniMapSize()}
        pannable
        zoomable
        nodeColor="#8b93a3"
        maskColor="rgb(10 12 16 / 0.7)"
        bgColor="#222732"
      />
      <Controls />
      {children}
      <AddNodeMenu />
      <CanvasMenus />
    </ReactFlow>
  );
}
