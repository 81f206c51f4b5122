import { animate } from './animate';
import { Button } from './Button';
import { type Child, Component, type ComponentEvents, create, toNodes } from './Component';
import './TabPanel.css';

/** A page of a `TabPanel`. It scrolls by itself. */
export class Tab extends Component {
  static override readonly tag: string = 'tab';
  declare readonly events: ComponentEvents & { activate: [tab: Tab] };

  /** @internal Its button in the bar. */
  readonly button = create(Button, { look: 'plain', class: 'tab-button' });
  /** Makes the content when the tab is first opened, for content that costs something. */
  fill: (() => Child) | undefined;

  override get title(): string {
    return this.button.text;
  }
  override set title(title: string) {
    this.button.text = title;
    this.ariaLabel = title;
  }
  get icon(): string {
    return this.button.icon;
  }
  set icon(name: string) {
    this.button.icon = name;
  }
  get disabled(): boolean {
    return this.button.disabled;
  }
  set disabled(disabled: boolean) {
    this.button.disabled = disabled;
  }
  /** A hidden tab has no button; its page may still be active. */
  override get hidden(): boolean {
    return this.button.hidden === true;
  }
  override set hidden(hidden: boolean) {
    this.button.hidden = hidden;
  }
  get isActive(): boolean {
    return this.classList.contains('active');
  }

  /** @internal */
  open(): void {
    this.classList.add('active');
    const { fill } = this;
    this.fill = undefined;
    if (fill) this.append(...toNodes(fill()));
    this.emit('activate', this);
  }

  protected override build(children: Node[]): void {
    this.role = 'tabpanel';
    this.append(...children);
    this.whenDestroyed(() => this.button.destroy());
  }
}

/** Pages with a bar of icons at the bottom. The first is active unless `active` says otherwise. */
export class TabPanel extends Component {
  static override readonly tag: string = 'tab-panel';
  declare readonly events: ComponentEvents & {
    activeitemchange: [panel: TabPanel, tab: Tab, old: Tab | undefined];
  };

  readonly #pages = (<div class="tab-panel-pages" />) as HTMLElement;
  readonly #tabs = (<div class="tab-panel-tabs" role="tablist" />) as HTMLElement;
  readonly #bar = (<div class="tab-panel-bar">{this.#tabs}</div>) as HTMLElement;
  #first: number | string | Tab = 0;
  #isBuilt = false;

  /** What else stands in the bar. */
  set extra(content: Child) {
    this.#bar.append(...toNodes(content));
  }

  get tabs(): Tab[] {
    return [...this.#pages.children].filter((child) => child instanceof Tab);
  }

  get activeTab(): Tab | undefined {
    return this.tabs.find(({ isActive }) => isActive);
  }

  /** The tab to show, by itself, its name or its position. */
  set active(tab: Tab | string | number) {
    this.#first = tab;
    if (this.#isBuilt) this.activate(tab);
  }

  /** Adds pages at the end. */
  add(...tabs: Tab[]): void {
    for (const tab of tabs) {
      tab.button.setAttribute('role', 'none');
      const button = tab.button.querySelector('button')!;
      button.role = 'tab';
      button.ariaSelected = 'false';
      tab.button.on('tap', () => this.activate(tab));
      tab.on('destroy', () => {
        if (tab.isActive && !this.isDestroyed) this.#openAnother(tab);
      });
      this.#pages.append(tab);
      this.#tabs.append(tab.button);
    }
  }

  #openAnother(left: Tab): void {
    const next = this.tabs.find((tab) => tab !== left && !tab.hidden && !tab.disabled);
    if (next) this.activate(next, { animated: false });
  }

  activate(which: Tab | string | number, { silent = false, animated = true } = {}): void {
    const { tabs, activeTab: old } = this;
    const tab =
      typeof which === 'number' ? tabs[which] : tabs.find((one) => one === which || (which && one.name === which));
    if (!tab || tab === old) return;
    old?.classList.remove('active');
    tab.open();
    for (const one of tabs) one.button.querySelector('button')!.ariaSelected = String(one === tab);
    this.#reveal();
    if (old && animated) this.#slide(old, tab, tabs.indexOf(tab) > tabs.indexOf(old));
    if (!silent) this.emit('activeitemchange', this, tab, old);
  }

  /** Scrolls the bar alone: the browser's own way would also move a screen that is still sliding in. */
  #reveal(): void {
    const bar = this.#tabs.getBoundingClientRect();
    const { left, right } = this.activeTab?.button.getBoundingClientRect() ?? bar;
    this.#tabs.scrollLeft += Math.min(0, left - bar.left) + Math.max(0, right - bar.right);
  }

  /** Later tabs lie where the reader reads on to: to the left in Hebrew. */
  #slide(old: Tab, tab: Tab, later: boolean): void {
    const aside = later === (getComputedStyle(this).direction === 'rtl') ? -100 : 100;
    old.classList.add('leaving');
    void animate(old, [{}, { transform: `translateX(${-aside}%)` }]).then(() => old.classList.remove('leaving'));
    void animate(tab, [{ transform: `translateX(${aside}%)` }, {}]);
  }

  protected override build(children: Node[]): void {
    this.append(this.#pages, this.#bar);
    this.add(...children.filter((child) => child instanceof Tab));
    this.activate(this.#first, { silent: true, animated: false });
    this.#isBuilt = true;
    const resized = new ResizeObserver(() => this.#reveal());
    resized.observe(this.#tabs);
    this.whenDestroyed(() => resized.disconnect());
  }
}
