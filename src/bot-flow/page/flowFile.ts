import { parseFlow } from '#runtime/rules/bot-flow/parseFlow.ts';
import type { BotFlow } from '#runtime/rules/records/botFlow.ts';

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw new Error('فایل JSON معتبر نیست');
  }
}

/** Throws with a message for the user when the file holds no valid document. */
export async function readFlowFile(file: File): Promise<BotFlow> {
  const { flow, issues } = parseFlow(parseJson(await file.text()));
  if (!flow || issues.errors.length > 0) {
    throw new Error(issues.errors[0]?.message ?? 'ساختار فایل معتبر نیست');
  }
  return flow;
}

export function offerFlowFile(flow: BotFlow) {
  const file = new Blob([JSON.stringify(flow, null, 2)], { type: 'application/json' });
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = 'board-ai.json';
  link.click();
  // Some browsers read the file only after the click has been handled.
  setTimeout(() => URL.revokeObjectURL(link.href), 1000);
}
