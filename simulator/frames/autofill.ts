import type { PhoneLink } from '../phone/phone_link';
import type { Credentials } from '../phone/protocol';

const patienceMs = 10_000;

/** Fills in the sign-in form as a phone's password store does, as soon as it is there, and sends it. */
export function fillInWhenAsked(phone: PhoneLink) {
  phone.on('credentials').listen((credentials) => void signIn(credentials));
  if (phone.launch.credentials) void signIn(phone.launch.credentials);
}

async function signIn({ username, password }: Credentials) {
  const [name, secret] = await signInInputs();
  if (!secret) return;
  fillIn(name, username);
  fillIn(secret, password);
  if (secret.form) secret.form.requestSubmit();
  else secret.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
}

/** A password below another field, once the screen shows them. */
async function signInInputs(): Promise<HTMLInputElement[]> {
  const end = Date.now() + patienceMs;
  while (Date.now() < end) {
    const inputs = [...document.querySelectorAll('input')];
    const secret = inputs.findIndex(({ type }) => type === 'password');
    if (secret > 0) return inputs.slice(secret - 1, secret + 1);
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
  return [];
}

/** React watches the setter of the element itself, so the prototype's has to be called. */
function fillIn(input: HTMLInputElement, text: string) {
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(input, text);
  input.dispatchEvent(new Event('input', { bubbles: true }));
}
