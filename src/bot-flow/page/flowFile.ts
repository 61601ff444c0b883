import { parseFlow } from '#rules/bot-flow/parseFlow.ts';
import type { BotFlow } from '#rules/records/botFlow.ts';
import { downloadJson } from '#ui/download.ts';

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

export const offerFlowFile = (flow: BotFlow) => downloadJson(flow, 'board-ai.json');
