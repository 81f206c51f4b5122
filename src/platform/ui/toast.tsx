import './toast.css';

/** Says something for a moment, above all else, and asks nothing. */
export function toast(text: string, duration = 1500): void {
  const strip = (
    <div class="toast" popover="manual" role="status">
      {text}
    </div>
  ) as HTMLElement;
  document.body.append(strip);
  strip.showPopover();
  setTimeout(() => strip.remove(), duration);
}
