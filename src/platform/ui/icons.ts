/*
 * Turns an icon's name into an SVG element. The name is looked up without regard to case in a
 * table of shape lists, most of them Lucide's and a few drawn here, and its shapes are put into an
 * `svg` that gives them one common style. The finished picture is kept under the name as it was
 * given, and callers receive deep copies of it. The lookup table is filled when the module loads,
 * the pictures only as they are asked for.
 */
import * as lucide from 'lucide';

/**
 * One icon as a list of shapes, each a tag with its attributes. Lucide's icons have the same form,
 * so `drawIcon` treats both kinds alike.
 */
type Drawing = readonly (readonly [tag: string, attributes: Record<string, string | number | undefined>])[];

/**
 * Makes one shape of each string: `path('a', 'b')` gives `[['path', { d: 'a' }], ['path', { d: 'b'
 * }]]`. Coordinates run from 0 to 24 both ways, as the view box in `drawIcon` does.
 */
const path = (...lines: string[]): Drawing => lines.map((d) => ['path', { d }]);

/**
 * Shapes made here name no colour or stroke width: they inherit both from the `svg` around them.
 */
const shekel = path('M5 19V5h6a4 4 0 0 1 4 4v5', 'M19 5v10a4 4 0 0 1-4 4H9.500v-9');
const tie = path('M9 3h6l-1.500 4h-3z', 'M10.500 7 8 17l4 4 4-4-2.500-10');
const chatWithPhone = path(
  'M3 21l1.700-4.600A9 9 0 1 1 8 19.900z',
  'M9 8.500c0 3.500 3 6.500 6.500 6.500l.5-2-2-1-1 1a5 5 0 0 1-2-2l1-1-1-2z',
);

/** The icons by the names that the screens use. */
const drawings: Record<string, Drawing> = {
  About: lucide.Info,
  action: lucide.SquareArrowOutUpLeft,
  add: lucide.Plus,
  Administrator: lucide.UserCog,
  'Ask-Question': lucide.MessageCircleQuestionMark,
  back: lucide.ChevronRight,
  'bag-diagonal-view': lucide.ShoppingBag,
  'Bench-Press': lucide.HeartPulse,
  Bill: lucide.ReceiptText,
  Book: lucide.BookOpen,
  'Book-With-Calendar': lucide.BookOpenCheck,
  Businessman: lucide.BriefcaseBusiness,
  calendar: lucide.CalendarDays,
  'Cancel-2': lucide.CircleX,
  'Cancel-2-2': lucide.X,
  'Cancel-Subscription': lucide.CalendarX2,
  'Cancel-With-USD': lucide.BanknoteX,
  Car: lucide.Car,
  charge: lucide.HandCoins,
  charts: lucide.ChartColumn,
  Chat: lucide.MessageSquareText,
  Checklist: lucide.ListChecks,
  checkmark: lucide.Check,
  Classroom: lucide.Presentation,
  clear: lucide.X,
  Clock: lucide.Clock,
  cloud: lucide.CloudUpload,
  Comments: lucide.MessageSquareMore,
  'Contact-Card': lucide.IdCard,
  Crying: lucide.Frown,
  'Customs-Officer': lucide.ShieldUser,
  delete: lucide.Trash,
  'Diploma-1': lucide.ScrollText,
  down: lucide.ChevronDown,
  Download: lucide.Download,
  Driver: lucide.UserRound,
  edit: lucide.Pencil,
  'Edit-User': lucide.UserPen,
  Email: lucide.Mail,
  'Find-User': lucide.UserSearch,
  forward: lucide.ChevronLeft,
  Glasses: lucide.Glasses,
  'Graduation-Cap': lucide.GraduationCap,
  'Graduation-Cap-With-Calendar': lucide.CalendarCheck2,
  group: lucide.Users,
  Handshake: lucide.Handshake,
  Happy: lucide.Smile,
  Hide: lucide.EyeOff,
  home: lucide.House,
  'Identity-Theft': lucide.IdCardLanyard,
  Info: lucide.Info,
  'Iris-Scan': lucide.ScanEye,
  list: lucide.Menu,
  Location: lucide.MapPin,
  'Menu-2': lucide.EllipsisVertical,
  Message: lucide.Send,
  messages: lucide.MessagesSquare,
  Moderator: lucide.UserStar,
  Money: lucide.Banknote,
  'Money-Bag': lucide.HandCoins,
  'Ok-2': lucide.Check,
  'Open-Folder': lucide.FolderOpen,
  Overtime: lucide.AlarmClockPlus,
  Pencil: lucide.Pencil,
  Phone: lucide.Phone,
  piechart: lucide.ChartPie,
  portal: lucide.Globe,
  price: shekel,
  print: lucide.Printer,
  Question: lucide.CircleQuestionMark,
  'Question-Mark': lucide.QuestionMark,
  refresh: lucide.RefreshCw,
  'Remove-User': lucide.UserMinus,
  'Report-Card': lucide.ClipboardList,
  Restart: lucide.RefreshCcw,
  Return: lucide.Undo2,
  Road: lucide.Road,
  'Road-2': lucide.Road,
  scales: lucide.Scale,
  search: lucide.Search,
  Sent: lucide.Send,
  services: lucide.Wrench,
  settings: lucide.Settings,
  Shekel: shekel,
  'sort-down': lucide.ChevronDown,
  'sort-up': lucide.ChevronUp,
  Speedometer: lucide.Gauge,
  'Steering-Wheel': lucide.SteeringWheel,
  'Steering-Wheel-With-Calendar': lucide.CalendarClock,
  Stethoscope: lucide.Stethoscope,
  Support: lucide.Headset,
  Tie: tie,
  'Timezone--10-2': lucide.BadgePercent,
  trash: lucide.Trash,
  'Truck-Filled': lucide.Truck,
  up: lucide.ChevronUp,
  Upload: lucide.Upload,
  'user-female': lucide.CircleUserRound,
  'user-male': lucide.CircleUser,
  'User-Group': lucide.Users,
  'User-Groups': lucide.UsersRound,
  warning: lucide.TriangleAlert,
  'WhatsApp-2': chatWithPhone,
  Wink: lucide.Meh,
};

/** The names are written now with a capital, now without, so their case is no matter. */
const byName = new Map(Object.entries(drawings).map(([name, drawing]) => [name.toLowerCase(), drawing]));

/**
 * Without this namespace the browser would make unknown HTML elements of the same names, which
 * show no picture.
 */
const SVG = 'http://www.w3.org/2000/svg';

function draw(tag: string, attributes: Record<string, string | number | undefined>): SVGElement {
  const element = document.createElementNS(SVG, tag);
  // On an SVG element `setAttribute` keeps the case of the name, which `viewBox` depends on.
  for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, String(value));
  return element;
}

function drawIcon(name: string): Element {
  const drawing = byName.get(name.toLowerCase());
  // An unknown name is no error: it leaves a warning and an empty picture. The empty name and
  // 'None' ask for no icon, so they pass without one.
  if (!drawing && name && name !== 'None') console.warn(`There is no icon "${name}"`);
  // Hidden from screen readers, so a button that holds nothing but an icon needs a label of its
  // own.
  const picture = draw('svg', {
    class: 'icon',
    viewBox: '0 0 24 24',
    fill: 'none',
    stroke: 'currentColor',
    'stroke-width': 2,
    'stroke-linecap': 'round',
    'stroke-linejoin': 'round',
    'aria-hidden': 'true',
    'data-icon': name,
  });
  // With no drawing the `svg` stays empty, so callers have an element to insert in either case.
  picture.append(...(drawing ?? []).map(([tag, attributes]) => draw(tag, attributes)));
  return picture;
}

/** Drawn once each: a day's list has hundreds of them. */
const pictures = new Map<string, Element>();

/** Draws the icon of that name in the colour and size of the text; 'None' and '' draw nothing. */
export function icon(name: string): SVGSVGElement {
  // Kept by the exact spelling, since `data-icon` repeats it: 'Chat' and 'chat' share a drawing
  // but are two pictures. An unknown name is kept too, and so warns once for each spelling.
  const picture = pictures.get(name) ?? drawIcon(name);
  pictures.set(name, picture);
  // A node can stand in only one place, so the kept picture itself is never handed out.
  return picture.cloneNode(true) as SVGSVGElement;
}
