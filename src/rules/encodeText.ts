/** Half of a surrogate pair, as cut text may end with; `encodeURIComponent` throws on it. */
const loneSurrogate = /\p{Surrogate}/gu;

/** `encodeURIComponent` for any text. */
export const encodeText = (text: string) => encodeURIComponent(text.replace(loneSurrogate, '\ufffd'));
