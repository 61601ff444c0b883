import { setModelStatus } from '../page/statusBox.ts';
import { type SkinReport, viewerState } from '../state.ts';
import { computeSkinReport, describeModel } from './skinReport.ts';

/** Examines the skin anew and says the result. */
export function updateModelStatus(): SkinReport {
  const report = computeSkinReport();
  viewerState.skinReport = report;
  const { markup, tone } = describeModel(report);
  setModelStatus(markup, tone);
  return report;
}
