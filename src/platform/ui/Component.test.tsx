/*
 * Tries the component base through a small subclass made from markup: first creation, look-ups and
 * events, then the destruction of a nested pair. `RedBox` adds nothing to `Box`, which makes it
 * the case for look-ups that must find subclasses too.
 */
import { describe, expect, test, vi } from 'vitest';
import { Component, type ComponentEvents, create } from './Component';

class Box extends Component {
  static override readonly tag: string = 'box';
  declare readonly events: ComponentEvents & { pick: [value: number] };
  /**
   * Made along with the instance, because `create` sets `heading` before it calls `build`.
   */
  readonly #heading = (<h2 />) as HTMLElement;
  get heading() {
    return this.#heading.textContent ?? '';
  }
  set heading(text: string) {
    this.#heading.textContent = text;
  }
  protected override build(children: Node[]) {
    this.append(this.#heading, <div class="body">{children}</div>);
  }
}
/**
 * Inherits the tag `box`, so whichever of the two classes is registered second gets the element
 * name `tmx-box-1`.
 */
class RedBox extends Box {}

describe('components', () => {
  test('are made from markup, with text as text and typed properties', () => {
    const pick = vi.fn();
    const box = (
      <Box heading="<b>כותרת</b>" name="a" onPick={pick}>
        <RedBox name="b" />
        {'1 < 2'}
      </Box>
    ) as Box;
    expect(box.querySelector('b')).toBeNull();
    expect(box.querySelector('h2')?.textContent).toBe('<b>כותרת</b>');
    expect(box.querySelector('.body')?.textContent).toBe('1 < 2');
    expect(box.down(Box, 'b')).toBeInstanceOf(RedBox);
    expect(box.get(RedBox).up(Box)).toBe(box);
    expect(() => box.get(Box, 'c')).toThrow(/"c"/);
    box.emit('pick', 3);
    expect(pick).toHaveBeenCalledExactlyOnceWith(3);
    // @ts-expect-error no such property
    create(Box, { headin: 'x' });
  });

  test('destroy everything below them, once, and leave no listener', () => {
    const gone = vi.fn();
    const box = (
      <Box onDestroy={gone}>
        <RedBox onDestroy={gone} />
      </Box>
    ) as Box;
    document.body.append(box);
    const stopped = vi.fn();
    box.get(RedBox).whenDestroyed(stopped);
    box.destroy();
    // Returns at once, as the component is already destroyed; `gone` therefore counts two, one for
    // each box.
    box.destroy();
    expect(gone).toHaveBeenCalledTimes(2);
    expect(stopped).toHaveBeenCalledOnce();
    expect(box.isConnected).toBe(false);
  });
});
