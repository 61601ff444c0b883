/*
 * Offers a test of the AI connection and shows its result. All of it comes from the settings
 * state: the button calls test, and testResult is null without a result, a string after a failure
 * and an object after a success. While the connection differs from the stored one, a request to
 * save takes the place of the result.
 */
import { QuietButton } from '../lists/QuietButton.tsx';
import type { AiSettingsState } from './useAiSettings.ts';

/** Tests the stored connection, so a changed one has to be saved first. */
export function AiConnectionCheck({ settings }: { settings: AiSettingsState }) {
  const { hasNewConnection, isSaving, isTesting, saved, test, testResult } = settings;
  // Also false for null, so the result is drawn only after a separate check for that.
  const hasFailed = typeof testResult === 'string';
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-1 text-sm font-bold">
      <QuietButton
        disabled={isSaving || isTesting || hasNewConnection || saved.apiKey.trim() === ''}
        onClick={test}
      >
        {isTesting ? 'در حال تست…' : 'تست API'}
      </QuietButton>
      {hasNewConnection && <span className="text-ink/70">برای تست، ابتدا تنظیمات اتصال را ذخیره کن.</span>}
      {!hasNewConnection && testResult !== null && (
        <p role="status" className={hasFailed ? 'text-[#a3152f]' : 'text-[#1c6417]'}>
          {hasFailed ? (
            testResult
          ) : (
            <>
              اتصال برقرار است و مدل <bdi>{testResult.model}</bdi> پاسخ داد.
              {testResult.requestId && (
                <>
                  {' '}
                  شناسهٔ درخواست <bdi className="break-all">{testResult.requestId}</bdi>
                </>
              )}
            </>
          )}
        </p>
      )}
    </div>
  );
}
