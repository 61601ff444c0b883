/*
 * Serves a payment page on which the buyer picks the outcome, and settles the order accordingly.
 * GET shows the product and price with two buttons; POST records the choice, settles the order in
 * the same store change and redirects to the app's result page. Orders that can no longer be paid
 * skip the form and go to that result page at once. The routes exist only when the server's
 * adapters announce a test gateway.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { ServerContext } from '../context.ts';
import { canOpenGateway, describeProduct, isUndecided, settleOrder } from '../shop/payments.ts';
import type { Order } from '../store/games.ts';

const style = `
  body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: #1f6299; font: 18px Vazirmatn, Tahoma, sans-serif }
  main { box-sizing: border-box; width: min(92vw, 380px); padding: 28px; border-radius: 24px; background: #fff; color: #173a56; text-align: center }
  h1 { margin: 0 0 4px; font-size: 22px }
  p { margin: 8px 0 }
  strong { display: block; margin: 20px 0; font-size: 28px }
  button { width: 100%; min-height: 56px; margin-top: 12px; border: 0; border-radius: 16px; color: #fff; background: #1f9d55; font: inherit; font-weight: bold; cursor: pointer }
  button[value="cancel"] { background: #c2413b }`;

const page = (body: string) => `<!doctype html>
<html lang="fa" dir="rtl">
<meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1">
<title>درگاه آزمایشی</title><style>${style}</style>
<main>${body}</main>
</html>`;

/** The app's page, which asks the server for the result; the status is only what it shows until then. */
function resultPage(order: Readonly<Order> | undefined): string {
  // An order that is missing or not yet paid gives "fail".
  const query = new URLSearchParams({
    orderId: order?.id ?? '',
    status: order?.gatewayResult === 'paid' ? 'ok' : 'fail',
  });
  return `/payment/result?${query}`;
}

/** Stands in for the web payment gateway: the buyer chooses the result, and no money moves. */
export function serveTestGateway(app: FastifyInstance, context: ServerContext) {
  const { now, outside, store } = context;
  // Leaves before anything is registered, so neither the pages nor the form parser exist on a
  // server without the test gateway.
  if (!outside.hasTestGateway) return;

  app.get<{ Params: { orderId: string } }>('/pay/:orderId', (request, reply) => {
    const order = store.orders.get(request.params.orderId);
    // Set before the branches, so the redirect, the 404 and the form all carry these headers. The
    // policy permits the inline style but no scripts; submitting the form still works, since
    // default-src does not govern it.
    reply
      .type('text/html; charset=utf-8')
      .header('Cache-Control', 'no-store')
      .header(
        'Content-Security-Policy',
        "default-src 'none'; style-src 'unsafe-inline'; frame-ancestors 'none'",
      );
    // The buyer has come back here with his browser's back button.
    if (order && !canOpenGateway(order, now())) return reply.redirect(resultPage(order), 303);
    if (!order) {
      return reply
        .code(404)
        .send(page('<h1>این پرداخت دیگر معتبر نیست</h1><p><a href="/shop">بازگشت به فروشگاه</a></p>'));
    }
    // Ten rials are one toman: 250,000 rials are shown as 25,000, in Persian digits.
    const tomans = (order.amountRials / 10).toLocaleString('fa-IR');
    return reply.send(
      page(`<h1>درگاه آزمایشی</h1><p>پولی جابه‌جا نمی‌شود.</p>
        <p>${describeProduct(order.productKey)}</p><strong>${tomans} تومان</strong>
        <form method="post"><button name="choice" value="pay">پرداخت</button>
        <button name="choice" value="cancel">انصراف</button></form>`),
    );
  });

  // Fastify itself parses only JSON and plain text, and would answer the browser's form with
  // status 415.
  app.addContentTypeParser(
    'application/x-www-form-urlencoded',
    { parseAs: 'string' },
    async (_request: FastifyRequest, text: string) => new URLSearchParams(text),
  );
  app.post<{ Params: { orderId: string }; Body: unknown }>('/pay/:orderId', (request, reply) => {
    const order = store.orders.get(request.params.orderId);
    // Any body other than a form with the choice "pay" counts as a cancellation.
    const isPaid = request.body instanceof URLSearchParams && request.body.get('choice') === 'pay';
    // A repeated submission finds the order decided and changes nothing, so a purchase is not
    // delivered twice.
    if (order && isUndecided(order)) {
      const gatewayResult = isPaid ? 'paid' : 'cancelled';
      const updatedAt = new Date(now()).toISOString();
      // Delivered here, even if the buyer's browser never returns from the gateway. After a failure he can pay again.
      store.change(() => settleOrder(context, store.orders.put({ ...order, gatewayResult, updatedAt })));
    }
    // Reads the order again, because `order` still holds the state from before the change. Status
    // 303 makes the browser continue with GET, so reloading the result does not submit the form
    // again.
    return reply.redirect(resultPage(store.orders.get(request.params.orderId)), 303);
  });
}
