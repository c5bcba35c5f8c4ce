/** What can be seen wrong without eyes. It runs inside the page, and so uses nothing from outside itself. */
export function findFaults(isPhone: boolean): string[] {
  const faults: string[] = [];
  const nameOf = (element: Element) =>
    `<${element.tagName.toLowerCase()}> "${(element.getAttribute('aria-label') ?? element.textContent ?? '').trim().slice(0, 60)}"`;
  const isSeen = (element: Element) =>
    element.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
    element.closest('[aria-hidden="true"], [inert], .leaflet-container, .cm-editor, svg') === null;

  const over = document.documentElement.scrollWidth - window.innerWidth;
  if (over > 1) {
    const widest = [...document.querySelectorAll('main *')].find(
      (element) =>
        element.getBoundingClientRect().right > window.innerWidth + 1 && element.children.length === 0,
    );
    faults.push(`page is ${over} px too wide${widest ? `: ${nameOf(widest)}` : ''}`);
  }

  const texts: { element: Element; rect: DOMRect }[] = [];
  const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    const element = node.parentElement!;
    const text = node.textContent!.trim();
    if (!text || !isSeen(element) || element.closest('script, style, code, pre')) continue;
    const odd = /\b(undefined|NaN|null|Invalid Date|Infinity)\b|\[object |\{\{\w|\b[a-z]+_[a-z_]+\b/.exec(
      text,
    );
    if (odd) faults.push(`odd text "${odd[0]}" in ${nameOf(element)}`);
    const english =
      /\b(the|loading|error|failed|search|save|cancel|delete|settings|close|next|previous|no data|unknown)\b/i.exec(
        text,
      );
    if (english) faults.push(`English "${english[0]}" in ${nameOf(element)}`);
    // Read out, not seen.
    if (element.getBoundingClientRect().width <= 1) continue;
    const range = document.createRange();
    range.selectNodeContents(node);
    const rect = range.getBoundingClientRect();
    for (let around = element; around !== document.body; around = around.parentElement!) {
      const { overflowX, borderTopWidth, position } = getComputedStyle(around);
      if (overflowX !== 'visible' || position === 'absolute' || position === 'fixed') break;
      if (borderTopWidth === '0px') continue;
      if (rect.right > around.getBoundingClientRect().right + 1)
        faults.push(`${nameOf(element)} sticks out of its frame`);
      break;
    }
    if (rect.width > 1 && rect.bottom > 0 && rect.top < window.innerHeight) texts.push({ element, rect });
    const style = getComputedStyle(element);
    const isCut =
      (element.scrollWidth > element.clientWidth + 1 &&
        style.overflowX !== 'visible' &&
        style.overflowX !== 'auto') ||
      (element.scrollHeight > element.clientHeight + 4 && style.overflowY === 'hidden');
    if (isCut && element.clientWidth > 1 && element.closest('button, h1, h2, h3, label, [role=tab]'))
      faults.push(`cut text in ${nameOf(element)}`);
  }

  // Only texts on the same layer: what stands above a page covers it on purpose.
  const onTop = texts.filter(({ element, rect }) => {
    const found = document.elementFromPoint(rect.x + rect.width / 2, rect.y + rect.height / 2);
    return found !== null && (found === element || found.contains(element) || element.contains(found));
  });
  for (const [place, { element, rect }] of onTop.entries())
    for (const other of onTop.slice(place + 1)) {
      const width = Math.min(rect.right, other.rect.right) - Math.max(rect.left, other.rect.left);
      const height = Math.min(rect.bottom, other.rect.bottom) - Math.max(rect.top, other.rect.top);
      if (width > 4 && height > 6 && !element.contains(other.element) && !other.element.contains(element))
        faults.push(`${nameOf(element)} lies over ${nameOf(other.element)}`);
    }

  if (isPhone)
    for (const control of document.querySelectorAll('button, a[role=button], [role=tab], select')) {
      if (!isSeen(control)) continue;
      // Some reach further than they look.
      if (['::before', '::after'].some((part) => getComputedStyle(control, part).position === 'absolute'))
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
