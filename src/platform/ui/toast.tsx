import './toast.css';

const strips = (<div class="toasts" popover="manual" role="status" />) as HTMLElement;

/** Says something for a moment, above all else, and asks nothing. One that comes meanwhile stands below. */
export function toast(text: string, duration = 1500): void {
  const strip = (<p class="toast">{text}</p>) as HTMLElement;
  strips.append(strip);
  // Coming anew, it stands above what has opened since.
  document.body.append(strips);
  strips.showPopover();
  setTimeout(() => {
    strip.remove();
    if (!strips.hasChildNodes()) strips.remove();
  }, duration);
}
