/*
 * Loads the bot flow once on mount into flowEditorStore and gives the page its save, import and
 * export actions. The document itself stays in the store; the hook keeps only progress, error
 * texts and whether a save needs a warning. A failed load still opens an empty document, so the
 * editor stays usable, but the first save then asks before it replaces what the server holds.
 */
import { useEffect, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { getAdminBotFlow, putAdminBotFlow } from '#core/rest/staff/adminBots.ts';
import { readSessionToken } from '#core/session/store.ts';
import { emptyFlow } from '#rules/bot-flow/nodes.ts';
import type { BotFlow } from '#rules/records/botFlow.ts';
import { flowEditorStore } from '../store/flowEditorStore.ts';
import { offerFlowFile, readFlowFile } from './flowFile.ts';

const loadFailureText = 'دریافت بورد ناموفق بود';

/** An interrupted answer is read as an empty object: it must not pass for an empty document. */
const isDocument = ({ nodes, edges, settings }: Partial<BotFlow>) =>
  Array.isArray(nodes) && Array.isArray(edges) && typeof settings === 'object' && settings !== null;

/** Moves the document between the editor, the server and files. */
export function useFlowDocument() {
  const [isLoading, setLoading] = useState(true);
  const [isSaving, setSaving] = useState(false);
  const [loadError, setLoadError] = useState<string | null>(null);
  /** Of the last failed save or import. */
  const [actionError, setActionError] = useState<string | null>(null);
  /** The server's document was never seen, and the next save would replace it. */
  const [isOverwriting, setOverwriting] = useState(false);

  useEffect(() => {
    // Cleared by the cleanup, so an answer that arrives after unmounting neither reaches the
    // shared store nor sets state.
    let isCurrent = true;
    const finish = (error: string | null) => {
      setLoadError(error);
      setOverwriting(error !== null);
      setLoading(false);
    };
    setLoading(true);
    getAdminBotFlow(readSessionToken())
      .then((answer) => {
        if (!isCurrent) return;
        // Lands in the catch below, so an answer of the wrong shape is handled like a failed
        // request.
        if (!isDocument(answer)) throw new Error(loadFailureText);
        flowEditorStore.getState().load(answer);
        finish(null);
      })
      .catch((error: unknown) => {
        if (!isCurrent) return;
        flowEditorStore.getState().load(emptyFlow);
        finish(messageOf(error, loadFailureText));
      });
    return () => {
      isCurrent = false;
    };
  }, []);

  async function save() {
    const { errors, toFlow, markSaved } = flowEditorStore.getState();
    // A document with validation errors is never sent.
    if (errors.length > 0) return;
    const question = 'بورد ذخیره‌شده دریافت نشده است و با این ذخیره جایگزین می‌شود. ادامه می‌دهید؟';
    if (isOverwriting && !confirm(question)) return;
    setSaving(true);
    setActionError(null);
    // Taken before the request, so markSaved gets exactly what was sent, even if the user edits
    // meanwhile.
    const flow = toFlow();
    try {
      await putAdminBotFlow(readSessionToken(), flow);
      // Edits made during the request are still unsaved.
      markSaved(flow);
      // The server now holds this document, so later saves need no warning.
      setOverwriting(false);
    } catch (error) {
      setActionError(messageOf(error, 'ذخیره بورد ناموفق بود'));
    } finally {
      setSaving(false);
    }
  }

  async function importFile(file: File) {
    try {
      const flow = await readFlowFile(file);
      // Asked after the file was read and checked, so an invalid file shows its error without a
      // question. Declining leaves the editor and any earlier error as they are.
      if (!confirm('همهٔ بوردها با محتوای این فایل جایگزین شوند؟')) return;
      flowEditorStore.getState().importFlow(flow);
      setActionError(null);
    } catch (error) {
      setActionError(messageOf(error, 'خواندن فایل ناموفق بود'));
    }
  }

  const exportFile = () => offerFlowFile(flowEditorStore.getState().toFlow());

  return { isLoading, isSaving, error: loadError ?? actionError, save, importFile, exportFile };
}

export type FlowDocument = ReturnType<typeof useFlowDocument>;
