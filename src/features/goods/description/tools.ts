import type { Component } from 'vue'
import {
  ALargeSmall,
  ArrowDownFromLine,
  Baseline,
  Bold,
  Calendar,
  Eye,
  Heading1,
  Heading2,
  Heading3,
  Heading4,
  Heading5,
  Heading6,
  Highlighter,
  Italic,
  LetterSpacing,
  LineHeight,
  List,
  ListIndentDecrease,
  ListIndentIncrease,
  ListOrdered,
  ListTodo,
  PilcrowLeft,
  Redo2,
  RemoveFormatting,
  SeparatorHorizontal,
  Strikethrough,
  Subscript,
  Superscript,
  TextAlignCenter,
  TextAlignEnd,
  TextAlignJustify,
  TextAlignStart,
  Trash2,
  Type,
  Underline,
  Undo2,
} from '@lucide/vue'
import type Squire from 'squire-rte'
import { formatDate } from '@/domain/dates'
import type { TextKey } from '@/language'
import * as editing from './editing'
import type { Formats } from './editing'

/** The parts of the page that tools use. */
export interface Surroundings {
  /** The picked text colour. */
  colour: string
  pickColour: () => void
  preview: () => void
}
export interface Tool {
  name: TextKey
  /** The level of a heading. */
  level?: number
  icon: Component
  /** If the tool is on, this removes its format. The tool for the text colour lets the user pick another colour instead. */
  run: (editor: Squire, isOn: boolean, page: Surroundings) => unknown
  isOn?: (formats: Formats, page: Surroundings) => boolean
}

const heading = (level: number, icon: Component): Tool => ({
  name: 'own.editor.heading',
  level,
  icon,
  run: (editor, isOn) => editing.setHeading(editor, isOn ? 0 : level),
  isOn: ({ tags = [] }) => tags.includes(`H${level}`),
})
const tag = (name: TextKey, icon: Component, element: string, instead?: string): Tool => ({
  name,
  icon,
  run: editor => editing.toggleTag(editor, element, instead),
  isOn: ({ tags = [] }) => tags.includes(element),
})
// `only`: the tool is on only for this value, not for others of the same style.
const block = (name: TextKey, icon: Component, style: editing.BlockStyle, value: string, only = true): Tool => ({
  name,
  icon,
  run: (editor, isOn) => editing.setBlockStyle(editor, style, isOn ? '' : value),
  isOn: formats => (only ? formats[style] === value : Boolean(formats[style])),
})
const text = (name: TextKey, icon: Component, style: editing.TextStyle, value: string, only = true): Tool => ({
  name,
  icon,
  run: (editor, isOn) => editing.setTextStyle(editor, style, isOn ? '' : value),
  isOn: formats => (only ? formats[style] === value : Boolean(formats[style])),
})
const list = (name: TextKey, icon: Component, kind: editing.List): Tool => ({
  name,
  icon,
  run: (editor, isOn) => editing.setList(editor, isOn ? undefined : kind),
  isOn: formats => formats.list === kind,
})

/** In the order of the toolbar. */
export const tools: readonly Tool[] = [
  ...[Heading1, Heading2, Heading3, Heading4, Heading5, Heading6].map((icon, i) => heading(i + 1, icon)),
  tag('own.editor.bold', Bold, 'B'),
  tag('own.editor.strike', Strikethrough, 'S'),
  tag('own.editor.italic', Italic, 'I'),
  block('own.editor.alignLeft', TextAlignStart, 'textAlign', 'left'),
  block('own.editor.alignCenter', TextAlignCenter, 'textAlign', 'center'),
  block('own.editor.alignRight', TextAlignEnd, 'textAlign', 'right'),
  block('own.editor.justify', TextAlignJustify, 'textAlign', 'justify'),
  block('own.editor.lineHeight', LineHeight, 'lineHeight', '2', false),
  text('own.editor.letterSpacing', LetterSpacing, 'letterSpacing', '2em', false),
  block('own.editor.marginTop', ArrowDownFromLine, 'marginTop', '20px', false),
  { name: 'own.editor.removeFormats', icon: RemoveFormatting, run: editor => editor.removeAllFormatting() },
  text('own.editor.font', Type, 'fontFamily', 'Pacifico, cursive', false),
  text('own.editor.fontSize', ALargeSmall, 'fontSize', '24px'),
  {
    name: 'own.editor.colour',
    icon: Baseline,
    run(editor, _, { colour, pickColour }) {
      editing.setTextStyle(editor, 'color', colour)
      pickColour()
    },
    isOn: ({ color }, { colour }) => color === editing.plainColour(colour),
  },
  text('own.editor.background', Highlighter, 'backgroundColor', editing.plainColour('#00ff00')),
  {
    name: 'own.editor.date',
    icon: Calendar,
    run: editor => editor.insertPlainText(formatDate(new Date(), 'yyyy/M/d'), false).focus(),
  },
  { name: 'own.editor.undo', icon: Undo2, run: editor => editor.undo() },
  { name: 'own.editor.redo', icon: Redo2, run: editor => editor.redo() },
  tag('own.editor.underline', Underline, 'U'),
  list('own.editor.checkList', ListTodo, 'check'),
  list('own.editor.numberedList', ListOrdered, 'ordered'),
  list('own.editor.bulletList', List, 'bullet'),
  { name: 'own.editor.outdent', icon: ListIndentDecrease, run: editor => editing.indent(editor, -1) },
  { name: 'own.editor.indent', icon: ListIndentIncrease, run: editor => editing.indent(editor, 1) },
  { name: 'own.editor.divider', icon: SeparatorHorizontal, run: editing.insertDivider },
  { name: 'own.editor.preview', icon: Eye, run: (_, __, { preview }) => preview() },
  tag('own.editor.subscript', Subscript, 'SUB', 'SUP'),
  tag('own.editor.superscript', Superscript, 'SUP', 'SUB'),
  { name: 'own.editor.clear', icon: Trash2, run: editing.clearAll },
  block('own.editor.rightToLeft', PilcrowLeft, 'direction', 'rtl'),
]
