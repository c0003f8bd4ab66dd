const isTyping = () => Boolean(document.activeElement?.matches('input, textarea, [contenteditable]'));

/**
 * The phone's keyboard makes the window lower, not the phone: whatever follows from the window's shape stays as it was
 * while somebody types. Answers the function that ends this.
 */
export function keepSizesWhileTyping(): () => void {
  const root = document.documentElement;
  const measure = () => ({
    width: root.clientWidth,
    height: root.clientHeight,
    unit: getComputedStyle(root).getPropertyValue('--unit'),
  });
  let usual = measure();
  const onResize = () => {
    const isKeyboard = isTyping() && root.clientWidth === usual.width && root.clientHeight < usual.height;
    root.style.setProperty('--unit', isKeyboard ? usual.unit : null);
    root.classList.toggle('is-upright', isKeyboard && usual.width <= usual.height);
    if (!isKeyboard) usual = measure();
  };
  addEventListener('resize', onResize);
  return () => removeEventListener('resize', onResize);
}
