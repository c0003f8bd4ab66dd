import type { PhoneLink } from '../phone/phone_link';

/** Fills in a sign-in form as a phone's password store does, and sends it. */
export function fillInWhenAsked(phone: PhoneLink) {
  phone.on('credentials').listen(({ username, password }) => {
    const secret = document.querySelector<HTMLInputElement>(
      'input[autocomplete="current-password"], input[type="password"]',
    );
    const inputs = [...document.querySelectorAll<HTMLInputElement>('input')];
    const name = secret && inputs[inputs.indexOf(secret) - 1];
    if (!name) return;
    fillIn(name, username);
    fillIn(secret, password);
    secret.form?.requestSubmit();
  });
}

/** React watches the setter of the element itself, so the prototype's has to be called. */
function fillIn(input: HTMLInputElement, text: string) {
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(input, text);
  input.dispatchEvent(new Event('input', { bubbles: true }));
}
