import './notice.css';

/** Says on an otherwise empty page why the application waits, and what to do. */
export function showNotice(title: string, text: string): HTMLElement {
  const notice = (
    <main class="notice" role="alert">
      <h1>{title}</h1>
      <p>{text}</p>
    </main>
  ) as HTMLElement;
  document.body.append(notice);
  return notice;
}
