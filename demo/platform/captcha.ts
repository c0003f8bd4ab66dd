import { randomUUID } from 'node:crypto';

/** The name under which the page hands its answer to the application that shows it. */
export const captchaChannel = 'Captcha';

/** Pages with one question, whose answer serves for one sign-in. */
export class Captchas {
  private readonly answers = new Set<string>();

  accepts(answer: string) {
    return this.answers.delete(answer);
  }

  /** Asks through a frame of another site, as captcha services do. */
  page() {
    return document(`
<iframe id="service" title="The question" style="width: 100%; height: 200px; border: 0"></iframe>
<script>
  const service = new URL('CaptchaService.html', document.baseURI);
  service.hostname = 'captcha.localhost';
  const frame = document.getElementById('service');
  frame.onload = () => frame.contentWindow.postMessage('ask', service.origin);
  frame.src = service;
  addEventListener('message', ({ origin, data }) => {
    if (origin === service.origin) ${captchaChannel}.postMessage(data);
  });
</script>`);
  }

  /** That frame. It needs cookies, and answers the site that has asked. */
  servicePage() {
    const answer = randomUUID();
    this.answers.add(answer);
    return document(`
<p>Please show that you are a person.</p>
<button type="button" id="person" disabled>I am a person</button>
<script>
  const answer = '${answer}';
  addEventListener('message', ({ source, origin }) => {
    document.cookie = 'asked=yes';
    const button = document.getElementById('person');
    button.onclick = () => source.postMessage(answer, origin);
    button.disabled = false;
  });
</script>`);
  }
}

const document = (content: string) => `<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Are you a person?</title>
<style>
  body { font: 18px/1.5 sans-serif; margin: 0; padding: 16px; text-align: center; color: #00445e }
  button { font: inherit; padding: 12px 24px; border: 2px solid #00445e; border-radius: 8px; background: #fff }
</style>
</head>
<body>${content}
</body>
</html>`;
