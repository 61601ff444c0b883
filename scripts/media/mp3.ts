const bitRates = [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320];
const sampleRates = [44100, 48000, 32000];

/**
 * Reads the first frame of an MP3 (MPEG-1, layer III). Its Xing/LAME header says how much silence the encoder added at
 * both ends; a gapless loop has to skip it.
 */
export function readMp3(file: Buffer) {
  // An ID3 tag states its length in four bytes of seven bits.
  const tagged = file.toString('latin1', 0, 3) === 'ID3';
  const tagBytes = tagged ? [6, 7, 8, 9].reduce((length, at) => length * 128 + file[at]!, 10) : 0;
  const frame = file.subarray(tagBytes);
  const sampleRate = sampleRates[(frame[2]! >> 2) & 3];
  if ((frame.readUInt16BE(0) & 0xfffe) !== 0xfffa || !bitRates[frame[2]! >> 4] || !sampleRate) {
    throw new Error('No MP3 frame');
  }
  const channels = frame[3]! >> 6 === 3 ? 1 : 2;
  const info = frame.subarray(channels === 1 ? 21 : 36);
  if (!/^(Xing|Info)$/.test(info.toString('latin1', 0, 4)) || (info[7]! & 15) !== 15) {
    throw new Error('No information frame');
  }
  const padding = info.readUIntBE(141, 3);
  const samples = info.readUInt32BE(8) * 1152 - (padding >> 12) - (padding & 0xfff);
  return { sampleRate, channels, seconds: samples / sampleRate };
}
