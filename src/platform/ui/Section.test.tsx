/*
 * Mounts a 300px view with a 900px section and a docked bar, then presses the section's extra
 * button and its title to see which of them folds the content.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { Button } from './Button';
import { DockedBar } from './DockedBar';
import { Section } from './Section';
import { press, seen } from './testing';
import { View } from './View';

test('a section closes and opens by its title alone; a docked bar stays at the edge', () => {
  const [toggle, help] = [vi.fn(), vi.fn()];
  const view = (
    <View style="block-size: 300px">
      <Section title="פרק א" extra={<Button text="הסבר" onTap={help} />} onToggle={toggle}>
        <p style="block-size: 900px">תוכן</p>
      </Section>
      <DockedBar edge="bottom">סיכום</DockedBar>
    </View>
  ) as View;
  document.body.append(view);
  onTestFinished(() => view.destroy());
  const isAtEdge = () => {
    const [bar, edge] = [view.get(DockedBar), view].map((one) => one.getBoundingClientRect().bottom);
    // Less than a pixel of difference allows for fractional layout positions.
    return Math.abs(bar! - edge!) < 1;
  };
  expect(isAtEdge()).toBe(true);
  press('הסבר');
  expect([help.mock.calls.length, seen('p', view)?.textContent]).toEqual([1, 'תוכן']);
  press('פרק א');
  // With the text hidden the content no longer fills the view, yet the bar must not move up after
  // it.
  expect([seen('p', view), isAtEdge()]).toEqual([undefined, true]);
  press('פרק א');
  // Only the two title presses count: closed, then open.
  expect(toggle.mock.calls).toEqual([[false], [true]]);
});
