// What every process has. Only this folder's own compilation reads this file.
declare function setTimeout(callback: () => void, delay?: number): number;
declare function clearTimeout(handle: number | undefined): void;
declare function setInterval(callback: () => void, delay?: number): number;
declare function clearInterval(handle: number | undefined): void;
declare const console: Record<'log' | 'info' | 'warn' | 'error', (...data: unknown[]) => void>;
declare const crypto: { getRandomValues<Numbers extends Uint32Array>(numbers: Numbers): Numbers };
declare class URL {
  static parse(text: string): URL | null;
  readonly hostname: string;
}
declare class URLSearchParams {
  constructor(query: string);
  get(key: string): string | null;
}
declare class AbortSignal {
  readonly aborted: boolean;
}
