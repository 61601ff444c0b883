/*
 * Holds the forms that edit the data of each node kind, and the table by which the inspector finds
 * them. A form gets the data and an onChange that takes only the changed part, and it keeps no
 * copy of its own. Since older data may lack fields, each form fills gaps with defaults for
 * display; a default is not written back until the user changes that field. List fields pass
 * through toLines and fromLines, because they are edited as one text.
 */
import type { ComponentType } from 'react';
import { botCommands } from '#rules/bot-flow/vocabulary.ts';
import type { FlowMatchMode, FlowNodeData, FlowNodeKind } from '#rules/records/botFlow.ts';
import { FlowGamePicker } from './FlowGamePicker.tsx';
import {
  allowPlace,
  appendToken,
  appendTokenToLastLine,
  conditionOptions,
  fromLines,
  matchOptions,
  toLines,
} from './fieldEdits.ts';
import { Check, Choice, Hint, NumberInput, TextArea, TextLine } from './fields.tsx';
import { ProfileTokenChips } from './ProfileTokenChips.tsx';

interface FieldsProps<Kind extends FlowNodeKind> {
  /** Older documents may lack fields. */
  data: Partial<FlowNodeData[Kind]>;
  /**
   * Takes only the fields that changed. A nested object such as params is one field, so it must be
   * passed whole.
   */
  onChange: (part: Partial<FlowNodeData[Kind]>) => void;
}

interface PatternsProps {
  label: string;
  patterns: string[] | undefined;
  match: FlowMatchMode;
  /**
   * Each call carries one of the two fields, never both, which lets the forms of both pattern
   * triggers pass their own onChange straight in.
   */
  onChange: (part: { patterns: string[] } | { match: FlowMatchMode }) => void;
}

/**
 * The current mode is also given to matchOptions, because regex is listed only for a node that
 * already uses it.
 */
const PatternFields = ({ label, patterns, match, onChange }: PatternsProps) => (
  <>
    <TextArea
      label={label}
      height="min-h-28"
      value={toLines(patterns)}
      onChange={(text) => onChange({ patterns: fromLines(text) })}
    />
    <Choice
      label="نوع تطبیق"
      value={match}
      options={matchOptions(match)}
      onChange={(chosen) => onChange({ match: chosen })}
    />
  </>
);

/**
 * Edits when a message sets off the trigger: its patterns, how they are matched, and the limits on
 * chat, place and game.
 */
function MessageFields({ data, onChange }: FieldsProps<'trigger.message'>) {
  const { match = 'contains', gameSlug = '', gameName = '' } = data;
  // Builds the checkbox of one place. Only an explicit false unticks it, so a document without the
  // field counts as allowed.
  const placeCheck = (label: string, place: 'onlyInLobby' | 'onlyInGame') => (
    <Check
      label={label}
      checked={data[place] !== false}
      onChange={(isAllowed) => {
        // Null means the change is refused. With onlyInLobby already false, unticking onlyInGame
        // gives null, onChange is not called, and the controlled box stays ticked.
        const change = allowPlace(data, place, isAllowed);
        if (change) onChange(change);
      }}
    />
  );
  // The two checks read a missing field differently: replyOncePerChat is on unless false,
  // onlyWhenAddressed is off unless true. The picker reports slug and name together, so both are
  // stored in one change.
  return (
    <>
      <PatternFields label="الگوها (هر خط یکی)" patterns={data.patterns} match={match} onChange={onChange} />
      {match === 'ai' && (
        <Hint>
          معنی را تشخیص می‌دهد، نه متن دقیق. مثلاً الگوی «برو بیرون» با «سلام سارا جان، میشه لطفاً بری بیرون؟» هم
          مچ می‌شود.
        </Hint>
      )}
      <Check
        label="فقط یک‌بار در هر چت"
        checked={data.replyOncePerChat !== false}
        onChange={(replyOncePerChat) => onChange({ replyOncePerChat })}
      />
      <Check
        label="فقط وقتی خطاب به من باشد"
        checked={data.onlyWhenAddressed === true}
        onChange={(onlyWhenAddressed) => onChange({ onlyWhenAddressed })}
      />
      {placeCheck('فقط در لابی', 'onlyInLobby')}
      {placeCheck('فقط در بازی', 'onlyInGame')}
      <FlowGamePicker
        slug={gameSlug}
        name={gameName}
        onChange={(slug, name) => onChange({ gameSlug: slug, gameName: name })}
      />
    </>
  );
}

/**
 * A missing match mode is shown as exact here, whereas the message trigger falls back to contains.
 */
const SkipMessageFields = ({ data, onChange }: FieldsProps<'trigger.skipMessage'>) => (
  <>
    <PatternFields
      label="متن‌ها (هر خط یکی)"
      patterns={data.patterns}
      match={data.match ?? 'exact'}
      onChange={onChange}
    />
    <Hint>
      این نود را به همان بخش وصل کن (مثلاً چهار پیام → این نود → صبر). اول چک می‌شود؛ اگر متن مچ شود نودهای بعد
      اجرا نمی‌شوند.
    </Hint>
  </>
);

/**
 * A token chip adds to the end of the text, not at the cursor: with "hi" the result is "hi
 * /name-user".
 */
const SayFields = ({ data: { text = '', onlyWhenTarget }, onChange }: FieldsProps<'action.say'>) => (
  <>
    <TextArea label="متن" height="min-h-20" value={text} onChange={(value) => onChange({ text: value })} />
    <ProfileTokenChips onInsert={(token) => onChange({ text: appendToken(text, token) })} />
    <Hint>
      مثال: سلام من <bdi dir="ltr">/name-user</bdi> هستم ·{' '}
      <bdi dir="ltr" className="whitespace-nowrap">
        {'{sender} {owner} {game}'}
      </bdi>{' '}
      هم کار می‌کند
    </Hint>
    <Check
      label="فقط وقتی مخاطب گفت‌وگو من هستم"
      checked={onlyWhenTarget === true}
      onChange={(isChecked) => onChange({ onlyWhenTarget: isChecked })}
    />
  </>
);

/**
 * Commands are shown as typed in chat, so ready becomes /ready; accept-all-friends gets a
 * descriptive label instead.
 */
const commandOptions = botCommands.map((value) => ({
  value,
  label: value === 'accept-all-friends' ? 'قبول همهٔ درخواست‌های دوستی' : `/${value}`,
}));

const CommandFields = ({ data: { command = 'ready' }, onChange }: FieldsProps<'action.command'>) => (
  <Choice
    label="دستور"
    value={command}
    options={commandOptions}
    onChange={(chosen) => onChange({ command: chosen })}
  />
);

/**
 * Step "any" allows fractions of a second, such as 1.5, within the given bounds.
 */
const WaitFields = ({ data: { seconds = 0 }, onChange }: FieldsProps<'action.wait'>) => (
  <NumberInput
    label="ثانیه (۰ تا ۶۰۰)"
    min={0}
    max={600}
    step="any"
    value={seconds}
    onChange={(value) => onChange({ seconds: value })}
  />
);

/**
 * A chip adds its token to the last text only: ['a', 'b'] becomes ['a', 'b /bio-user']. To put it
 * into another text, the user has to type it there.
 */
const RandomTextFields = ({ data: { texts }, onChange }: FieldsProps<'action.random'>) => (
  <>
    <TextArea
      label="متن‌ها (هر خط یکی)"
      height="min-h-28"
      value={toLines(texts)}
      onChange={(text) => onChange({ texts: fromLines(text) })}
    />
    <ProfileTokenChips onInsert={(token) => onChange({ texts: appendTokenToLastLine(texts, token) })} />
  </>
);

/**
 * These values must match the scopes of the info node's data, since Choice casts whatever is
 * picked without checking it.
 */
const scopeOptions = [
  { value: 'all', label: 'لابی و بازی' },
  { value: 'lobby', label: 'فقط در لابی' },
  { value: 'game', label: 'فقط در بازی' },
];

/**
 * Passing slugs instead of slug puts FlowGamePicker in its mode for several games. The default
 * empty list stands for all games, so new or older nodes are not limited to one.
 */
const InfoFields = ({
  data: { text = '', scope = 'all', gameSlugs = [] },
  onChange,
}: FieldsProps<'info.ai'>) => (
  <>
    <TextArea
      label="اطلاعات هوش مصنوعی"
      rows={5}
      value={text}
      onChange={(value) => onChange({ text: value })}
    />
    <Choice
      label="موقعیت استفاده"
      value={scope}
      options={scopeOptions}
      onChange={(chosen) => onChange({ scope: chosen })}
    />
    <FlowGamePicker slugs={gameSlugs} onChange={(slugs: string[]) => onChange({ gameSlugs: slugs })} />
  </>
);

/**
 * The chip passes the whole new guidance, built from the text of this render, and not just the
 * token.
 */
const AiFields = ({ data: { guidance = '' }, onChange }: FieldsProps<'action.ai'>) => (
  <>
    <TextArea
      label="راهنمای مدل"
      height="min-h-24"
      value={guidance}
      onChange={(value) => onChange({ guidance: value })}
    />
    <ProfileTokenChips onInsert={(token) => onChange({ guidance: appendToken(guidance, token) })} />
  </>
);

/**
 * Edits a condition together with the one parameter it may need; conditions that take none show
 * only the select.
 */
function ConditionFields({ data, onChange }: FieldsProps<'control.if'>) {
  const { condition = 'me.isOwner', params = {} } = data;
  // Merges into the current params before passing them on, since onChange replaces the field as a
  // whole. With { n: 2, seconds: 10 }, changing n to 3 must send { n: 3, seconds: 10 }, or the
  // seconds would be lost.
  const change = (part: typeof params) => onChange({ params: { ...params, ...part } });
  // Picking another condition sends only the condition and leaves params alone. The fallbacks 1
  // and 30 are just displayed: params stays without n or seconds until the user edits the number.
  return (
    <>
      <Choice
        label="شرط"
        value={condition}
        options={conditionOptions(condition)}
        onChange={(chosen) => onChange({ condition: chosen })}
      />
      {condition === 'humanCount>=n' && (
        <NumberInput label="n" min={1} value={params.n ?? 1} onChange={(n) => change({ n })} />
      )}
      {condition === 'noMessageSince' && (
        <NumberInput
          label="ثانیه"
          min={0}
          step="any"
          value={params.seconds ?? 30}
          onChange={(seconds) => change({ seconds })}
        />
      )}
      {condition === 'messageMatches' && (
        <TextLine label="الگو" value={params.pattern ?? ''} onChange={(pattern) => change({ pattern })} />
      )}
    </>
  );
}

/**
 * Shows 30 seconds when the data has no interval, and passes 5 as the least value to the number
 * field.
 */
const LoopFields = ({ data: { everySeconds = 30 }, onChange }: FieldsProps<'control.loop'>) => (
  <NumberInput
    label="هر چند ثانیه (حداقل ۵)"
    min={5}
    step="any"
    value={everySeconds}
    onChange={(value) => onChange({ everySeconds: value })}
  />
);

/** Editors of the data of each kind; the other kinds have none. */
export const nodeFields: { [Kind in FlowNodeKind]?: ComponentType<FieldsProps<Kind>> } = {
  'trigger.message': MessageFields,
  'trigger.skipMessage': SkipMessageFields,
  'action.say': SayFields,
  'action.command': CommandFields,
  'action.wait': WaitFields,
  'action.random': RandomTextFields,
  'info.ai': InfoFields,
  'action.ai': AiFields,
  'control.if': ConditionFields,
  'control.loop': LoopFields,
};
