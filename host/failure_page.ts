const texts: Record<string, string> = {
  en: "This page can't be loaded. Please try again later.",
  pt: 'Não foi possível carregar esta página. Tente mais tarde.',
  it: 'Non è stato possibile caricare questa pagina. Riprova più tardi.',
  nl: 'Deze pagina kon niet worden geladen. Probeer het later opnieuw.',
};

/** What people read in place of a page, in the first of their languages that the application has. */
export function failurePage(acceptLanguage = ''): string {
  const wanted = acceptLanguage.split(',').map((entry) => entry.trim().slice(0, 2).toLowerCase());
  const language = wanted.find((each) => Object.hasOwn(texts, each)) ?? 'en';
  const style = 'margin: 2rem; color: #00445e; font: 1.1rem/1.5 sans-serif; text-align: center';
  return `<!doctype html>
<html lang="${language}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<p style="${style}">${texts[language]}</p>
</html>`;
}
