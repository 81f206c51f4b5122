const ALLOWED = new Set('B BR DD DIV DL DT EM H1 H2 H3 H4 I LI OL P STRONG U UL'.split(' '));

function copy(markup: Node): Node[] {
  return [...markup.childNodes].flatMap((node) => {
    if (node instanceof Text) return document.createTextNode(node.data);
    const children = copy(node);
    if (!ALLOWED.has(node.nodeName)) return children;
    const element = document.createElement(node.nodeName);
    element.append(...children);
    return element;
  });
}

/** A stored rich text as nodes. Of its markup stay plain paragraphs, headings and lists, without any attribute. */
export function richText(html: string): Node[] {
  // The page's policy would refuse each style aloud, though none is taken over.
  const unstyled = html.replace(/ style="[^"]*"/g, '');
  return copy(new DOMParser().parseFromString(unstyled, 'text/html').body);
}
