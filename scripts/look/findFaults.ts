/** What can be seen wrong without eyes. It runs inside the page, and so uses nothing from outside itself. */
export function findFaults(isPhone: boolean): string[] {
  const faults: string[] = [];
  const nameOf = (element: Element) =>
    `<${element.tagName.toLowerCase()}> "${(element.getAttribute('aria-label') ?? element.textContent ?? '').trim().slice(0, 60)}"`;
  const isSeen = (element: Element) =>
    element.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
    element.closest('[aria-hidden="true"], [inert], .leaflet-container, .cm-editor, svg') === null;

  /** As much of it as is in sight: what scrolls or is cut off hides the rest. */
  const seenPart = (element: Element, { left, top, right, bottom }: DOMRect) => {
    const part = { left, top, right, bottom };
    for (let around: Element | null = element; around; around = around.parentElement) {
      const { overflow, position, display } = getComputedStyle(around);
      if (display !== 'inline' && display !== 'contents' && overflow !== 'visible') {
        const frame = around.getBoundingClientRect();
        part.left = Math.max(part.left, frame.left);
        part.top = Math.max(part.top, frame.top);
        part.right = Math.min(part.right, frame.right);
        part.bottom = Math.min(part.bottom, frame.bottom);
      }
      if (position === 'fixed') break;
    }
    return part;
  };

  /** What stands still while the rest scrolls: a header, a notice, a dialog. */
  const layerOf = (element: Element) => {
    for (let around: Element | null = element; around; around = around.parentElement)
      if (/fixed|sticky/.test(getComputedStyle(around).position)) return around;
    return null;
  };

  const over = document.documentElement.scrollWidth - window.innerWidth;
  if (over > 1) {
    const widest = [...document.querySelectorAll('main *')].find(
      (element) =>
        element.getBoundingClientRect().right > window.innerWidth + 1 && element.children.length === 0,
    );
    faults.push(`page is ${over} px too wide${widest ? `: ${nameOf(widest)}` : ''}`);
  }

  // Who works with tables, requests and templates reads their own words.
  const isTechnical =
    /^\/(bi|external-db|api-keys|ml-credentials|inteligencia-preditiva|crm\/(campaigns|emails|quick-replies)|configuracoes\/sincronizacao-offline)\b/.test(
      location.pathname,
    );
  /** Stored words that a screen shows as they are, and the name of what is just being downloaded. */
  const isStoredWord = (text: string) =>
    /^(desconto_(produto|categoria)|sim_nao|selecao_multipla|texto_longo|TABELA_PRECO)$|^\d+\/\d+ — /.test(
      text,
    );

  const texts: { element: Element; lines: ReturnType<typeof seenPart>[] }[] = [];
  const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    const element = node.parentElement!;
    const text = node.textContent!.trim();
    if (!text || !isSeen(element) || element.closest('script, style, code, pre')) continue;
    const odd = /\b(undefined|NaN|null|Invalid Date|Infinity)\b|\[object |\{\{\w|\b[a-z]+_[a-z_]+\b/.exec(
      text,
    );
    if (odd && !(isTechnical && !/^(undefined|NaN|Invalid|\[object)/.test(odd[0])) && !isStoredWord(text))
      faults.push(`odd text "${odd[0]}" in ${nameOf(element)}`);
    const english =
      /(?<![-\w])(the|loading|error|failed|search|save|cancel|delete|settings|close|next|previous|no data|unknown)(?![-\w])/i.exec(
        text,
      );
    if (english && !isTechnical) faults.push(`English "${english[0]}" in ${nameOf(element)}`);
    // Read out, not seen.
    if (element.getBoundingClientRect().width <= 1) continue;
    const range = document.createRange();
    range.selectNodeContents(node);
    const rect = range.getBoundingClientRect();
    for (let around = element; around !== document.body; around = around.parentElement!) {
      const { overflowX, borderTopWidth, position, display } = getComputedStyle(around);
      if (display === 'contents') continue;
      if (overflowX !== 'visible' || position === 'absolute' || position === 'fixed') break;
      if (borderTopWidth === '0px') continue;
      if (rect.right > around.getBoundingClientRect().right + 1)
        faults.push(`${nameOf(element)} sticks out of its frame`);
      break;
    }
    const lines = [...range.getClientRects()]
      .map((line) => seenPart(element, line))
      .filter(({ left, top, right, bottom }) => right - left > 1 && bottom > 0 && top < window.innerHeight);
    if (lines.length > 0) texts.push({ element, lines });
    const style = getComputedStyle(element);
    // Whole words stand in a hint, and an excerpt of some lines is meant as one.
    const isShortened =
      element.closest('[title]') !== null || style.webkitLineClamp !== 'none' || element.tagName === 'CODE';
    const isCut =
      !isShortened &&
      ((element.scrollWidth > element.clientWidth + 1 &&
        style.overflowX !== 'visible' &&
        style.overflowX !== 'auto') ||
        (element.scrollHeight > element.clientHeight + 4 && style.overflowY === 'hidden'));
    if (isCut && element.clientWidth > 1 && element.closest('button, h1, h2, h3, label, [role=tab]'))
      faults.push(`cut text in ${nameOf(element)}`);
  }

  // Only texts on the same layer: what stands above a page covers it on purpose.
  const onTop = texts.filter(({ element, lines }) =>
    lines.some(({ left, top, right, bottom }) => {
      const found = document.elementFromPoint((left + right) / 2, (top + bottom) / 2);
      return found !== null && (found === element || found.contains(element) || element.contains(found));
    }),
  );
  for (const [place, { element, lines }] of onTop.entries())
    for (const other of onTop.slice(place + 1)) {
      if (element.contains(other.element) || other.element.contains(element)) continue;
      const isCovered = lines.some((line) =>
        other.lines.some(
          (over) =>
            Math.min(line.right, over.right) - Math.max(line.left, over.left) > 4 &&
            Math.min(line.bottom, over.bottom) - Math.max(line.top, over.top) > 6,
        ),
      );
      if (isCovered && layerOf(element) === layerOf(other.element))
        faults.push(`${nameOf(element)} lies over ${nameOf(other.element)}`);
    }

  if (isPhone)
    for (const control of document.querySelectorAll('button, a[role=button], [role=tab], select')) {
      if (!isSeen(control)) continue;
      // Some reach further than they look.
      if (['::before', '::after'].some((part) => getComputedStyle(control, part).position === 'absolute'))
        continue;
      // The title of a card that can be tapped as a whole.
      if (control.textContent?.trim() && getComputedStyle(control.parentElement!).cursor === 'pointer')
        continue;
      const { width, height } = control.getBoundingClientRect();
      if (width > 0 && Math.min(width, height) < 32)
        faults.push(`small to tap, ${Math.round(width)}×${Math.round(height)}: ${nameOf(control)}`);
    }
  // A list repeats its fault in every row.
  const counts = new Map<string, number>();
  return [...new Set(faults)].filter((fault) => {
    const kind = fault.replace(/[<"].*/, '');
    counts.set(kind, (counts.get(kind) ?? 0) + 1);
    return counts.get(kind)! <= 3;
  });
}
