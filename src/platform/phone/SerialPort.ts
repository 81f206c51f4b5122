/** A paired device that takes bytes, such as a receipt printer. */
export interface SerialDevice {
  name: string;
  address: string;
}

export interface SerialPort {
  isEnabled(): Promise<boolean>;
  list(): Promise<SerialDevice[]>;
  connect(address: string): Promise<void>;
  write(bytes: Uint8Array): Promise<void>;
  disconnect(): Promise<void>;
}

interface BrowserPort {
  open(options: { baudRate: number }): Promise<void>;
  close(): Promise<void>;
  readonly writable: WritableStream<Uint8Array> | null;
  getInfo(): { bluetoothServiceClassId?: string | number; usbProductId?: number };
}
interface BrowserSerial {
  getPorts(): Promise<BrowserPort[]>;
  requestPort(options?: object): Promise<BrowserPort>;
}

const SERIAL_SERVICE = '00001101-0000-1000-8000-00805f9b34fb';

/** The browser's own serial ports, which include paired Bluetooth devices that offer the serial service. */
export class BrowserSerialPort implements SerialPort {
  readonly #serial: BrowserSerial | undefined;
  #ports: BrowserPort[] = [];
  #open: BrowserPort | undefined;

  constructor(serial = (navigator as { serial?: BrowserSerial }).serial) {
    this.#serial = serial;
  }

  async isEnabled(): Promise<boolean> {
    return this.#serial !== undefined;
  }

  /** The devices that the user has let the page see; asks for one where there is none yet. */
  async list(): Promise<SerialDevice[]> {
    if (!this.#serial) return [];
    this.#ports = await this.#serial.getPorts();
    if (!this.#ports.length) {
      const asked = { allowedBluetoothServiceClassIds: [SERIAL_SERVICE] };
      const port = await this.#serial.requestPort(asked).catch(() => undefined);
      if (port) this.#ports = [port];
    }
    return this.#ports.map((_, index) => ({ name: `Port ${index + 1}`, address: String(index) }));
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
