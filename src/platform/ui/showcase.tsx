/*
 * Builds a navigation view that shows the platform's widgets with fixed sample data. The constants
 * at module level hold that data, and the tab functions turn it into elements. `showcase()` puts
 * these into one tab panel, pushes an empty home view first and the panel's view over it, and
 * returns the navigation for the caller to attach. The fields and lists tabs are built at once,
 * while the columns, picks and charts tabs are handed over as functions in `fill`.
 */
import { MONTH_NAMES } from '../DateUtils';
import {
  BarChart,
  Button,
  CheckboxField,
  ColorPickerField,
  ColumnList,
  create,
  DatePicker,
  DateTimePickerField,
  DigitsField,
  DockedBar,
  EmailField,
  FieldSet,
  Form,
  GeneralCardEntry,
  icon,
  List,
  NavigationView,
  NewIconDetailPanel,
  NumberField,
  PasswordField,
  RadioField,
  RadioFieldSet,
  SearchField,
  Section,
  SegmentedButton,
  SelectField,
  SelectFieldSet,
  SignaturePad,
  SpinnerField,
  StackedBarChart,
  Tab,
  TabPanel,
  TextAreaField,
  TextField,
  TimePicker,
  ToggleField,
  View,
} from '.';
import './showcase.css';

/**
 * Serves in this shape as the options of the select and radio fields. `SelectFieldSet` wants `id`
 * instead of `value`, so `picksTab` maps the entries and drops `class` on the way. The disabled
 * select field takes value 2 to show the entry that has a class.
 */
const vehicles = [
  { value: 1, text: '12-345-67' },
  { value: 2, text: '98-765-43', class: 'inactive-label' },
  { value: 3, text: 'מרצדס אקטרוס' },
];

/**
 * Months count from 0, so 11 is December: this is 31 December 2026, 12:40 local time. The fields
 * and pickers are all given this one Date object, so a widget that changed it in place would
 * change it for the others too.
 */
const noon = new Date(2026, 11, 31, 12, 40);

/**
 * Values follow from the index, so each run shows the same rows. Days go from 1 to 28 and start
 * over at index 28. Sums stay between 150 and 549: index 10 gives 150 + 370 = 520, index 11 gives
 * 150 + 407 % 400 = 157. The `!` holds as long as the modulus is no larger than the number of
 * names.
 */
const rows = Array.from({ length: 40 }, (_, index) => ({
  id: index + 1,
  name: ['נועה לוי', 'אדם חדד', 'יעל כהן', 'محمد خوري'][index % 4]!,
  date: `${(index % 28) + 1}/12/26`,
  sum: 150 + ((index * 37) % 400),
}));

/**
 * A function rather than a constant, because JSX makes real elements here and an element can stand
 * in just one place: each showcase needs its own. The two radio fields share the name `gender`, as
 * alternatives of one choice. The fields under the disabled set aren't disabled one by one; only
 * their set is.
 */
const fieldsTab = () => (
  <Form>
    <FieldSet title="שדות" instructions="שדות חובה מסומנים בכוכבית.">
      <TextField name="firstName" label="שם פרטי" value="נועה" required />
      <TextField name="arabic" label="الاسم" value="محمد خوري" />
      <TextField name="comment" label="הערות" placeholder="הוסף הערה" />
      <TextField name="locked" label="נעול" value="אי אפשר לשנות" disabled />
      <TextField name="student" label="תלמיד" value="אדם חדד" readOnly>
        <Button icon="Pencil" look="plain" ariaLabel="ערוך תלמיד" />
      </TextField>
      <EmailField name="email" label="דואר אלקטרוני" value="noa@example.com" />
      <PasswordField name="password" label="סיסמה" value="secret" />
      <DigitsField name="cell" label="טלפון נייד" value="0501234567" />
      <TextField name="identity" label="תעודת זהות" value="12345" invalid />
      <TextAreaField name="notes" label="הערות ארוכות" value={'שורה אחת\nשורה שנייה'} />
    </FieldSet>
    <FieldSet title="מספרים ובחירות">
      <NumberField name="price" label="מחיר" value={150} />
      <SpinnerField name="length" label="משך השיעור בדקות" value={40} minValue={10} stepValue={5} />
      <SelectField name="vehicleId" label="רכב" options={vehicles} value={1} />
      <SelectField name="placeId" label="נקודת איסוף" options={vehicles} placeholder="בחר" />
      <DateTimePickerField name="date" label="תאריך" value={noon} dateFormat="l, j/n/y" />
      <DateTimePickerField name="hour" label="שעה" value={noon} dateFormat="H:i" isDatePicker={false} isTimePicker />
      <ColorPickerField name="color" label="צבע רקע" value="339966" />
      <ToggleField name="active" label="פעיל" value={1} />
      <ToggleField name="quiet" label="ללא תזכורות לתלמיד גם כשיש לו טסט מחר בבוקר" />
      <CheckboxField name="glasses" label="משקפיים" value={true} />
      <CheckboxField name="closed" label="סגור" value={true} disabled />
      <RadioField name="gender" label="זכר" />
      <RadioField name="gender" label="נקבה" value={true} />
    </FieldSet>
    <FieldSet title="כבוי" disabled>
      <SpinnerField label="משך השיעור בדקות" value={40} />
      <SelectField label="רכב" options={vehicles} value={2} />
      <DateTimePickerField label="תאריך" value={noon} />
      <ToggleField label="פעיל" value={1} />
      <RadioField label="זכר" value={true} />
    </FieldSet>
    <FieldSet title="כפתורים">
      <div class="showcase-row">
        <Button text="שמור" look="strong" icon="checkmark" />
        <Button text="תלמידים" icon="group" />
        <Button text="מחק" look="danger" icon="trash" />
        <Button text="כבוי" disabled />
        <Button icon="Shekel" look="plain" ariaLabel="קופה" />
      </div>
      <div class="showcase-row">
        <SegmentedButton pressed="day" ariaLabel="תצוגה">
          <Button name="day" text="יום" />
          <Button name="week" text="שבוע" />
          <Button name="month" text="חודש" />
        </SegmentedButton>
        <SegmentedButton disabled pressed="day" ariaLabel="כבוי">
          <Button name="day" text="יום" />
          <Button name="week" text="שבוע" />
        </SegmentedButton>
        <SegmentedButton isEmphasized allowDepress pressed="car" ariaLabel="סינון">
          <Button name="car" icon="Car" ariaLabel="לפי רכב" />
        </SegmentedButton>
      </div>
    </FieldSet>
  </Form>
);

/**
 * The detail panel in `picksTab` refers to these members by strings, such as `status`, `price`
 * and, as `tapFunc`, `loadBalance`, so renaming one here means changing the string there. For
 * `vehicle` the record has no property, only `getVehicle`. The negative amounts show how a debt
 * looks.
 */
const lesson = { status: 'בוצע', price: -150, getVehicle: () => '12-345-67', loadBalance: async () => -1234.5 };

/**
 * Gives an array without a form around it. The first `SelectFieldSet` gets the class of vehicle 2
 * back through `labelClsFn`, since the mapped store no longer has it; the single-choice one goes
 * without. Both card entries must keep the same `flexObject`, 2 to 3 to 2, or the heading no
 * longer stands above its columns. The key in `clsObject` has to match one in `data`.
 */
const picksTab = () => [
  <FieldSet title="תאריך">
    <DatePicker selectedDate={noon} />
  </FieldSet>,
  <FieldSet title="שעה">
    <TimePicker selectedTime={noon} />
  </FieldSet>,
  <SelectFieldSet
    title="רכבים"
    store={vehicles.map(({ value, text }) => ({ id: value, text }))}
    labelFn={({ text }) => text}
    labelClsFn={({ id }) => (id === 2 ? 'inactive-label' : '')}
  />,
  <SelectFieldSet
    title="רכב"
    allowMultipleChoice={false}
    store={vehicles.map(({ value, text }) => ({ id: value, text }))}
    labelFn={({ text }) => text}
  />,
  <RadioFieldSet title="בחר" options={vehicles} />,
  <FieldSet title="פרטי שיעור">
    <NewIconDetailPanel
      class="showcase-row"
      record={lesson}
      fields={[
        { icon: 'Ok-2', name: 'status', modelField: 'status' },
        { icon: 'Car', name: 'vehicle', modelField: 'vehicle', style: 'text-decoration: line-through' },
        { icon: 'Shekel', name: 'price', modelField: 'price' },
        { icon: 'scales', name: 'balance', tapFunc: 'loadBalance' },
      ]}
    />
    <GeneralCardEntry
      isHeader
      flexObject={{ date: 2, description: 3, balance: 2 }}
      data={{ date: 'תאריך', description: 'פירוט', balance: 'יתרה' }}
    />
    <GeneralCardEntry
      flexObject={{ date: 2, description: 3, balance: 2 }}
      data={{ date: '31/12/26', description: 'שיעור נהיגה', balance: '300 -' }}
      clsObject={{ balance: 'debt' }}
    />
  </FieldSet>,
  <FieldSet title="חתום">
    <SignaturePad class="showcase-row" />
  </FieldSet>,
];

/**
 * Makes one series with a value from 0 to 10 for each month. With factor 7 the first months give
 * 3, 10 and 6, the last from 17 % 11. A factor divisible by 11 would make every value 3. Without a
 * color the spread adds nothing, so the key is absent rather than undefined.
 */
const count = (key: string, color: string | undefined, factor: number) => ({
  key,
  ...(color && { color }),
  values: MONTH_NAMES.map((label, month) => ({ label, value: (month * factor + 3) % 11 })),
});

/**
 * Covers a single series without a color of its own, two series side by side and three stacked
 * ones. Different factors keep the series apart: for the second month the stacked ones give 8, 6
 * and 5, 19 in all.
 */
const chartsTab = () => [
  <BarChart ariaLabel="שיעורים" chartData={[count('2026', undefined, 7)]} />,
  <BarChart ariaLabel="תלמידים" chartData={[count('חדשים', '#FF6600', 4), count('עברו טסט', '#006600', 7)]} />,
  <StackedBarChart
    ariaLabel="טסטים"
    chartData={[count('נכשלו', '#CC0000', 5), count('עברו', '#006600', 3), count('לא ידוע', '#660047', 2)]}
  />,
];

/**
 * The split is at single spaces, so a name can't contain one, and a doubled space would add an
 * empty name. How names are spread over the lines doesn't matter, as `flatMap` joins them into one
 * list. They go through `map(icon)`, which also passes `icon` the index and the array.
 */
const iconNames = [
  'Steering-Wheel Road Report-Card Graduation-Cap Tie Timezone--10-2 Money-Bag Driver Car Shekel Comments Location',
  'Administrator Glasses Contact-Card scales Classroom Handshake Identity-Theft Iris-Scan Customs-Officer Bench-Press',
  'Diploma-1 Stethoscope Book Question-Mark Ok-2 Cancel-2-2 Cancel-With-USD Phone WhatsApp-2 Clock Chat Happy Wink Crying',
].flatMap((line) => line.split(' '));

/** Every widget in every state on one view. */
export function showcase(): NavigationView {
  const navigation = create(NavigationView, {
    menu: <Button icon="list" look="plain" ariaLabel="תפריט" />,
  });
  // Has a title and no content; it is there to lie under the showcase, so that there is a view to
  // go back to.
  const home = create(View, { title: 'בית' });
  // `fieldsTab()` is called right here, whereas `picksTab` and `chartsTab` are passed uncalled.
  // The list takes four rows and groups them by id: 1 and 2 under the first heading, 3 and 4 under
  // the second. The column widths add up to 100%, so widening one means narrowing another.
  const view = create(View, {
    title: 'כל הרכיבים',
    confirmButtonVisible: true,
    children: (
      <TabPanel>
        <Tab name="fields" title="שדות" icon="edit">
          {fieldsTab()}
        </Tab>
        <Tab name="lists" title="רשימות" icon="Checklist">
          <SearchField class="showcase-search" />
          <List
            records={rows.slice(0, 4)}
            groupOf={({ id }) => (id < 3 ? 'היום' : 'מחר')}
            row={({ name, sum }) => [icon('Driver'), <span>{name}</span>, <b>{sum} ₪</b>]}
          />
          <Section title="סמלים" extra={<Button icon="Info" look="plain" ariaLabel="הסבר" />}>
            <div class="showcase-row">{iconNames.map(icon)}</div>
          </Section>
          <DockedBar edge="bottom">
            <Button text="עדכן שדות" />
          </DockedBar>
        </Tab>
        <Tab
          name="columns"
          title="טבלה"
          icon="charts"
          fill={() => (
            <ColumnList
              style="block-size: 100%"
              ariaLabel="הכנסות"
              toolbar={<Button text="סינון" />}
              records={rows}
              columns={[
                { title: 'תאריך ושעה', width: '18%', value: ({ date }) => `${date} 09:05` },
                { title: 'שם', width: '20%', field: 'name', main: true },
                { title: 'תאור', width: '24%', renderer: () => 'הרצאה על נהיגה מונעת' },
                { title: 'מס. מסמך', width: '10%', field: 'id' },
                { title: 'סוג', width: '14%', renderer: () => 'חשבונית' },
                { title: 'סכום', width: '14%', field: 'sum', renderer: ({ sum }) => `${sum} ₪`, main: 'end' },
              ]}
            />
          )}
        />
        <Tab name="picks" title="בחירה" icon="calendar" fill={picksTab} />
        <Tab name="charts" title="תרשימים" icon="charts" fill={chartsTab} />
        <Tab name="closed" title="כבוי" icon="cloud" disabled />
      </TabPanel>
    ),
  });
  // The order of the pushes decides which view ends on top. Neither is awaited, which lets the
  // function return the navigation synchronously.
  void navigation.push(home);
  void navigation.push(view);
  return navigation;
}
