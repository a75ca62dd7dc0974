import { toRef } from 'vue'
import { changeGoods, getCategoryList, getGoodsDetail, uploadGoods, type CategoryRecord } from '@/api/goods'
import { question, t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useEditedRecord } from '@/shared/page/useEditedRecord'
import { useForm } from '@/shared/page/useForm'
import { useReference } from '@/shared/page/useReference'
import { useSave } from '@/shared/page/useSave'
import { pickDescription } from '../pickDescription'
import { formOf, newGoods, sentGoods } from './goodsForm'
import { priceFault } from './priceFault'

/** A new goods, or the one that the address names. */
export function useGoodsEditor() {
  const goods_id = usePageQuery().number('goods_id')
  const isNew = goods_id === undefined

  const { values: form, take } = useForm(formOf(newGoods))
  const category = useReference<CategoryRecord>({
    id: toRef(form, 'category'),
    load: () => getCategoryList(),
    idOf: row => row.cate_id,
    titleOf: row => row.cate_title,
    prompt: () => t('tips.plaeseSelect'),
  })
  const { value, canSave, scroll } = useEditedRecord({
    load: () => getGoodsDetail({ master_id: goods_id }),
    fill: goods => take(formOf(goods)),
    isNew,
  })
  void category.read()

  async function describe(which: 'description' | 'otherDescription') {
    const text = await pickDescription({ text: form[which] })
    if (text !== undefined) form[which] = text
  }

  const { save, faults, maySave } = useSave({ may: ['productAdd', 'productEdit'] })
  function confirm() {
    const fault = priceFault(form)
    const fields = sentGoods(value.value ?? newGoods, { ...form, category: category.toSave() })
    void save({
      checks: () => [
        !form.name && { text: t('pages.goods.goodsNameTip'), at: 'name' },
        fault && { text: t(fault.text), at: fault.at },
        !form.picture && { text: t('pages.goods.lessChooseImgTip'), at: 'picture' },
      ],
      ...(!isNew && { question: question('common.change') }),
      indicator: 'mask',
      send: () => (isNew ? uploadGoods(fields) : changeGoods({ ...fields, goods_id })),
      done: t(isNew ? 'tips.addSuccess' : 'tips.changeSuccess'),
      refused: t(isNew ? 'tips.addError' : 'tips.changeError'),
      backAfter: 700,
    })
  }

  return {
    form,
    category,
    describe,
    faults,
    confirm,
    maySave,
    canSave,
    scroll,
  }
}
