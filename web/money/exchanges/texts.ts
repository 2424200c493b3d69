import { defineTexts } from '../../core/i18n/texts.ts';

export const exchangeTexts = defineTexts({
  accCurrencyExchange: ['Currency Exchange', 'تصريف عملة'],
  accExchangeAvailableBalance: ['Available', 'المتوفر'],
  accExchangeConfirmText: [
    'Record this currency exchange? It will be posted immediately to the general ledger.',
    'هل تريد تسجيل عملية التصريف هذه؟ ستُرحَّل فوراً إلى دفتر الأستاذ.',
  ],
  accExchangeError: ['Failed to record currency exchange.', 'تعذّر تسجيل تصريف العملة.'],
  accExchangeExceedsAvailableHint: [
    'This is more than the current Safe Balance for this currency — you can still record it if the physical cash is actually available.',
    'هذا أكثر من رصيد الصندوق الحالي بهذه العملة — يمكنك تسجيله إن كان النقد متوفراً فعلاً.',
  ],
  accExchangeFrom: ['Taken out of drawer', 'يخرج من الصندوق'],
  accExchangeFromHint: ['This currency leaves the cash drawer', 'هذه العملة تخرج من الصندوق'],
  accExchangeGainLossHint: ['This exchange will be recorded as a', 'سيُسجَّل هذا التصريف على أنه'],
  accExchangeRateExample: ['e.g. 140', 'مثال: 140'],
  accExchangeRateHint: [
    'The amount received auto-fills from this rate — you can still edit it directly if you got a different deal.',
    'يُحسب المبلغ المستلم من هذا السعر — ويمكنك تعديله مباشرة إن اتفقت على غيره.',
  ],
  accExchangeRateOtherPair: [
    'This rate isn’t for {currency}: enter both amounts.',
    'هذا السعر ليس لعملة {currency}: أدخل المبلغين.',
  ],
  accExchangeRateShort: ['Rate', 'سعر الصرف'],
  accExchangeSameCurrencyHint: ['Choose two different currencies.', 'اختر عملتين مختلفتين.'],
  accExchangeSuccess: ['Currency exchange posted.', 'سُجِّل تصريف العملة.'],
  accExchangeTo: ['Put into drawer', 'يدخل إلى الصندوق'],
  accExchangeToHint: ['This currency is added to the cash drawer', 'هذه العملة تُضاف إلى الصندوق'],
  accFxGain: ['Gain', 'ربح'],
  accFxLoss: ['Loss', 'خسارة'],
  accNetGainLoss: ['Net Gain/Loss', 'صافي الربح/الخسارة'],
  accRealizedFxGainLoss: ['Realized FX Gain/Loss', 'ربح/خسارة الصرف المحققة'],
  accRecordExchange: ['Record Exchange', 'تسجيل التصريف'],
  currencyExchangeHistorySubtitle: [
    'History of cash exchanged between currencies in the vault',
    'سجل النقد الذي بُدّل بين العملات في الصندوق',
  ],
  currencyExchangeModalSubtitle: [
    'Exchange cash between currencies in the vault',
    'تبديل النقد بين العملات في الصندوق',
  ],
  errorLoadingData: ['Failed to load data.', 'تعذّر تحميل البيانات.'],
  noCurrencyExchangesRecorded: ['No currency exchanges recorded yet.', 'لم يُسجَّل أي تصريف عملة بعد.'],
  time: ['Time', 'الوقت'],
});
