import { randomUUID } from 'node:crypto';

/** The name under which the page hands its answer to the application that shows it. */
export const captchaChannel = 'Captcha';

/** Pages with one question, whose answer serves for one sign-in. */
export class Captchas {
  private readonly answers = new Set<string>();

  accepts(answer: string) {
    return this.answers.delete(answer);
  }

  page() {
    const answer = randomUUID();
    this.answers.add(answer);
    return `<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Are you a person?</title>
<style>
  body { font: 18px/1.5 sans-serif; margin: 0; padding: 32px 24px; text-align: center; color: #00445e }
  button { font: inherit; padding: 12px 24px; border: 2px solid #00445e; border-radius: 8px; background: #fff }
</style>
</head>
<body>
<p>Please show that you are a person.</p>
<button type="button" id="person">I am a person</button>
<script>
  document.getElementById('person').onclick = () => ${captchaChannel}.postMessage('${answer}');
</script>
</body>
</html>`;
  }
}
