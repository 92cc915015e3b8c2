export interface HttpRequest {
  url: string;
  method: string;
  headers?: Record<string, string>;
  body?: string | Blob | FormData;
  signal?: AbortSignal;
}

/** Status and headers come first, then the bytes as they arrive. */
export interface HttpResponse {
  status: number;
  headers: Headers;
  body: ReadableStream<Uint8Array>;
}

export type Http = (request: HttpRequest) => Promise<HttpResponse>;
