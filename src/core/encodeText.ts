/** Half an emoji, as a cut text may end with: the standard encoder throws on it. */
const loneSurrogate = /\p{Surrogate}/gu;

/** URI-component encoding that takes any text. */
export const encodeText = (text: string) => encodeURIComponent(text.replace(loneSurrogate, '\ufffd'));
