import sharp from 'sharp';

export const createPng = (width: number, height: number) =>
  sharp({ create: { width, height, channels: 3, background: 'teal' } })
    .png()
    .toBuffer();

/** One red pixel. */
export const RED_BMP = Buffer.from(
  '424d3a0000000000000036000000280000000100000001000000010018000000000004000000000000000000000000000000000000000000ff00',
  'hex',
);

/** White, and 23,000 pixels wide and high. */
export const HUGE_BMP = Buffer.from(
  '424d42000000000000003e00000028000000d8590000d859000001000800010000000000000000000000000000000200000000000000ffffff000000000000010000',
  'hex',
);

/** One page of 200 by 100 points, all red. Readers mend the missing table of offsets by themselves. */
export const RED_PDF = Buffer.from(`%PDF-1.4
1 0 obj <</Type /Catalog /Pages 2 0 R>> endobj
2 0 obj <</Type /Pages /Kids [3 0 R] /Count 1>> endobj
3 0 obj <</Type /Page /Parent 2 0 R /MediaBox [0 0 200 100] /Contents 4 0 R>> endobj
4 0 obj <</Length 25>> stream
1 0 0 rg 0 0 200 100 re f
endstream endobj
trailer <</Root 1 0 R>>
%%EOF`);

/** Half a second of red, 32 by 16 pixels. */
export const RED_FILM = Buffer.from(
  `GkXfo59ChoEBQveBAULygQRC84EIQoKEd2VibUKHgQRChYECGFOAZwEAAAAAAALREU2bdLlNu4tTq4QVSalmU6yBbk27i1OrhBZUrmtTrIGTTb
   uLU6uEH0O2dVOsgdRNu4xTq4QcU7trU6yCAr/srgAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAVSalmoCrX
   sYMPQkBEiYREAmWBTYCGQ2hyb21lV0GGQ2hyb21lFlSua7yuuteBAXPFh0q8wkKlm3qDgQFV7oEBhoVWX1ZQOOCdsIEguoEQU8CBAVWwkFWxgQ
   FVuYECVbqBDVW7gQEfQ7Z1AQAAAAAAAd/ngQCg4aG3gQAAAHACAJ0BKiAAEAAChwiFhYiZhIgOAgJ1qgIJkkYQ/vfkn/W17bwyg//GVP/GVP/G
   VP+LmHWhpaaj7oEBpZ4QAgCdASogABAACMcIhYWImYSIL4IACRHrgP7u5ICgyaGpgQBjALEBAAoQjAAYACRX9AwAh0D+8yw/ugyzhpt/94z/+4
   z/+4z/5EB1oZimlu6BAaWRsQEAIxFsABgAGFgv9AAIQAD7gQCgyaGpgQDHALEBAAoQjAAYACRX9AwAh0D+9Bi3xW+oGcg/9zgf9zgf9zgfxIB1
   oZimlu6BAaWRsQEAIxGQABgAGFgv9AAIQAD7gWOgyaGpgQEtALEBAAoQjAAYACRX9AwAh0D+8yw/ugyzhpt/94z/+4z/+4z/5EB1oZimlu6BAa
   WRsQEAIxGwABgAGFgv9AAIQAD7gcegyqGpgQGgALEBAAoQjAAYACRX9AwAh0D+9Bi3xW+oGcg/9zgf9zgf9zgfxIB1oZimlu6BAaWRsQEAIxHA
   ABgAGFgv9AAIQAD7ggEtoMqhqYECCQCxAQAKEIwAGAAkV/QMAIdA/vMsP7oMs4abf/eM//uM//uM/+RAdaGYppbugQGlkbEBACMRwAAYABhYL/
   QACEAA+4IBoBxTu2uNu4uzgQC3hveBAfGB1A==`,
  'base64',
);

/** As a WAV file of 8,000 bytes a second. */
export function createSilence(seconds: number) {
  const samples = Buffer.alloc(seconds * 8000, 128);
  const header = Buffer.from('524946460000000057415645666d74201000000001000100401f0000401f00000100080064617461', 'hex');
  header.writeUInt32LE(36 + samples.length, 4);
  const size = Buffer.alloc(4);
  size.writeUInt32LE(samples.length);
  return Buffer.concat([header, size, samples]);
}
