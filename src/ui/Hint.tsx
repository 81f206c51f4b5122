import './Hint.css';

/** Says in small letters what a hold does where nobody would look for it. */
export function Hint({ text }: { text: string }) {
  return <p class="hint">{text}</p>;
}
