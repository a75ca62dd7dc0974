/*
 * Drives the page that adds or edits a goods. The goods_id of the page's address decides between
 * the two, and with it the right, the request and the messages. A loaded record passes through
 * `formOf` into the form, and on saving `sentGoods` merges the form back into that record.
 */
import { toRef } from 'vue'
import { changeGoods, getCategoryList, getGoodsDetail, uploadGoods, type CategoryRecord } from '@/api/goods'
import { question, t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import { useReference } from '@/shared/page/useReference'
import { checksOf } from '@/shared/page/formFault'
import { pickDescription } from '../pickDescription'
import { formOf, newGoods, sentGoods } from './goodsForm'
import { priceFault } from './priceFault'

export function useGoodsEditor() {
  const goods_id = usePageQuery().number('goods_id')
  const isNew = goods_id === undefined

  // A new goods starts from `newGoods` by the same conversion as a loaded one.
  const typed = useForm(formOf(newGoods))
  const form = typed.values
  const category = useReference<CategoryRecord>({
    id: toRef(form, 'category'),
    load: () => getCategoryList(),
    idOf: row => row.cate_id,
    titleOf: row => row.cate_title,
    prompt: () => t('tips.plaeseSelect'),
  })
  const { value, scroll, foot, faults, save } = useEditor({
    form: typed,
    load: () => getGoodsDetail({ master_id: goods_id }),
    fill: formOf,
    isNew,
    called: () => form.name,
    may: isNew ? 'productAdd' : 'productEdit',
  })
  // Not awaited: the categories load beside the goods.
  void category.read()

  async function describe(which: 'description' | 'otherDescription') {
    const text = await pickDescription({ text: form[which] })
    // An empty text is a valid result that clears the description; only undefined leaves the form
    // as it was.
    if (text !== undefined) form[which] = text
  }

  // A function, so that it reads the form and the category when the request is sent, not when the
  // page is set up.
  const fields = () => sentGoods(value.value ?? newGoods, { ...form, category: category.toSave() })
  const confirm = () =>
    save({
      // Name, prices, picture: a check that passes yields a falsy entry.
      checks: () => [
        !form.name && { text: t('pages.goods.goodsNameTip'), at: 'name' },
        ...checksOf([priceFault(form)]),
        !form.picture && { text: t('pages.goods.lessChooseImgTip'), at: 'picture' },
      ],
      ...(!isNew && { question: question('common.change') }),
      indicator: 'mask',
      send: () => (isNew ? uploadGoods(fields()) : changeGoods({ ...fields(), goods_id })),
      creates: isNew,
      done: t(isNew ? 'tips.addSuccess' : 'tips.changeSuccess'),
      refused: t(isNew ? 'tips.addError' : 'tips.changeError'),
      backAfter: 700,
    })

  return {
    form,
    category,
    describe,
    faults,
    confirm,
    scroll,
    foot,
  }
}
