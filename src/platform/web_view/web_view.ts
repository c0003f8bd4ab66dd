/** A page of the server, shown in a frame that shares nothing with the application but one channel of texts. */
export interface WebViewPage {
  /** The address that the frame loads. */
  source: string;
  /** Answers the function that ends the subscription. */
  listen(frame: HTMLIFrameElement, onMessage: (message: string) => void): () => void;
}

export interface WebViews {
  /** The page can call `postMessage` of the channel, an object that it finds under this name. */
  open(url: string, channel: string): WebViewPage;
}
