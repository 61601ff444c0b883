/*
 * Stores the report in viewerState before describing it, because installModel later decides from
 * it whether to skin automatically.
 */
import { setModelStatus } from '../page/statusBox.ts';
import { viewerState } from '../state.ts';
import { computeSkinReport, describeModel } from './skinReport.ts';

/** Recomputes the skin report and shows it. */
export function updateModelStatus() {
  const report = computeSkinReport();
  viewerState.skinReport = report;
  const { markup, tone } = describeModel(report);
  setModelStatus(markup, tone);
}
