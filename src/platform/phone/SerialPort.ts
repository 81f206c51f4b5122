import { ask } from '../ui/messageBox';
import { texts } from '../ui/texts';

/** Paired devices that take bytes, such as receipt printers; the browser gives them no names. */
export interface SerialPort {
  /** Whether the machine has such a port at all. */
  readonly isOffered: boolean;
  /** Whether Bluetooth is on, as far as the machine tells. */
  isEnabled(): Promise<boolean>;
  /** The addresses of the devices that the user has chosen; lets him choose one where there is none yet. */
  list(): Promise<string[]>;
  /** Lets the user choose a device in place of those chosen before; false when he gives up. */
  choose(): Promise<boolean>;
  connect(address: string): Promise<void>;
  write(bytes: Uint8Array): Promise<void>;
  disconnect(): Promise<void>;
}

interface BrowserPort {
  open(options: { baudRate: number }): Promise<void>;
  close(): Promise<void>;
  /** Takes back the user's leave to see it. */
  forget(): Promise<void>;
  readonly writable: WritableStream<Uint8Array> | null;
  getInfo(): { bluetoothServiceClassId?: string };
}
interface BrowserSerial {
  getPorts(): Promise<BrowserPort[]>;
  requestPort(options?: object): Promise<BrowserPort>;
}

const SERIAL_SERVICE = '00001101-0000-1000-8000-00805f9b34fb';

/** The browser's own serial ports, as far as they are Bluetooth devices that offer the serial service. */
export class BrowserSerialPort implements SerialPort {
  readonly #serial: BrowserSerial | undefined;
  #ports: BrowserPort[] = [];
  #open: BrowserPort | undefined;

  constructor(serial = (navigator as { serial?: BrowserSerial }).serial) {
    this.#serial = serial;
  }

  get isOffered(): boolean {
    return this.#serial !== undefined;
  }

  async isEnabled(): Promise<boolean> {
    const { bluetooth } = navigator as { bluetooth?: { getAvailability(): Promise<boolean> } };
    return (await bluetooth?.getAvailability()) ?? true;
  }

  async #load(): Promise<void> {
    const granted = (await this.#serial?.getPorts()) ?? [];
    this.#ports = granted.filter((port) => port.getInfo().bluetoothServiceClassId === SERIAL_SERVICE);
  }

  async list(): Promise<string[]> {
    await this.#load();
    if (!this.#ports.length) await this.choose();
    return this.#ports.map((_, index) => String(index));
  }

  /** The browser remembers which ports it may show, but not their order: so the others are forgotten. */
  async choose(): Promise<boolean> {
    if (!this.#serial) return false;
    // The browser only asks in answer to a tap, and the last one may be long ago.
    const choices = [
      { text: texts.cancel, value: false },
      { text: texts.choose, value: true, look: 'strong' as const },
    ];
    if (!(await ask({ title: 'בחירת מדפסת', message: 'יש להדליק את המדפסת ולבחור אותה.', choices }))) return false;
    const chosen = await this.#serial
      .requestPort({ filters: [{ bluetoothServiceClassId: SERIAL_SERVICE }] })
      .catch(() => undefined);
    if (!chosen) return false;
    await this.#load();
    await Promise.all(this.#ports.filter((port) => port !== chosen).map((port) => port.forget()));
    this.#ports = [chosen];
    return true;
  }

  async connect(address: string): Promise<void> {
    const port = this.#ports[Number(address)];
    if (!port) throw new Error(`There is no port ${address}`);
    await port.open({ baudRate: 9600 });
    this.#open = port;
  }

  async write(bytes: Uint8Array): Promise<void> {
    const writer = this.#open?.writable?.getWriter();
    if (!writer) throw new Error('No port is open');
    try {
      await writer.write(bytes);
    } finally {
      writer.releaseLock();
    }
  }

  async disconnect(): Promise<void> {
    const port = this.#open;
    this.#open = undefined;
    await port?.close();
  }
}
