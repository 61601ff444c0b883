export interface UploadRoutes {
  '/uploads/avatar': { POST: { answer: UploadResult } };
  '/uploads/avatar/delete': { POST: { body: { url: string }; answer: object } };
  '/uploads/chat-image': { POST: { answer: UploadResult } };
  '/uploads/chat-video': { POST: { answer: UploadResult } };
  '/uploads/chat-voice': { POST: { answer: UploadResult } };
  /** Returns a picture, for `img` elements. */
  '/uploads/image': { GET: { query: { url: string; w: number; h: number } } };
}

/** Files are uploaded as a form with the single field "file". */
export interface UploadResult {
  success: true;
  url: string;
}
