/*
 * Sends subscription and payment requests with the session token on each. A purchase takes two
 * calls: one to create it from a product choice and one to complete it, with an order id on the
 * plain route and a store's purchase proof on the two store routes. Only the status lookup has
 * logic of its own, as it splits its input and joins the answers.
 */
import type { UserId } from '#rules/records/ids.ts';
import type { ProductChoice, StorePurchaseProof, SubscriptionStatusBatch } from '#rules/records/shop.ts';
import { callApi } from './client.ts';

const statusBatchSize = 100;

export const getSubscriptionsMe = (token: string) => callApi('GET', '/subscriptions/me', { token });

/** Takes any number of users and sends them in batches that the server accepts. */
export async function postSubscriptionsStatus(
  token: string,
  userIds: UserId[],
): Promise<SubscriptionStatusBatch> {
  // Duplicates and empty ids go before slicing, so they take no place in a batch. With nothing
  // left, the loop is skipped and the caller gets two empty maps without a request.
  const distinct = [...new Set(userIds)].filter(Boolean);
  const merged: SubscriptionStatusBatch = { statuses: {}, avatarFrameSelections: {} };
  // 250 distinct ids give slices from 0, 100 and 200, the last with 50 ids. Batches run one after
  // another, and a failed one rejects the whole call.
  for (let start = 0; start < distinct.length; start += statusBatchSize) {
    const answer = await callApi('POST', '/subscriptions/status', {
      token,
      body: { userIds: distinct.slice(start, start + statusBatchSize) },
    });
    Object.assign(merged.statuses, answer.statuses);
    Object.assign(merged.avatarFrameSelections, answer.avatarFrameSelections);
  }
  return merged;
}

export const postPaymentsCreate = (token: string, body: ProductChoice) =>
  callApi('POST', '/payments/create', { token, body });

export const postPaymentsComplete = (token: string, body: { orderId: string }) =>
  callApi('POST', '/payments/complete', { token, body });

export const postPaymentsMyketCreate = (token: string, body: ProductChoice) =>
  callApi('POST', '/payments/myket/create', { token, body });

export const postPaymentsMyketComplete = (token: string, body: StorePurchaseProof) =>
  callApi('POST', '/payments/myket/complete', { token, body });

export const postPaymentsBazaarCreate = (token: string, body: ProductChoice) =>
  callApi('POST', '/payments/bazaar/create', { token, body });

export const postPaymentsBazaarComplete = (token: string, body: StorePurchaseProof) =>
  callApi('POST', '/payments/bazaar/complete', { token, body });
