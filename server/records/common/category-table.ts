type Names = string[] | { [name: string]: Names }

/** New ones go to the end of their row, for their numbers are kept with the goods. */
export const names: Names = {
  食品饮料: {
    茶叶: {
      绿茶: ['龙井', '碧螺春', '毛峰', '其他绿茶'],
      红茶: ['正山小种', '滇红', '祁门红茶', '其他红茶'],
      白茶: ['白毫银针', '白牡丹', '寿眉'],
      乌龙茶: ['铁观音', '大红袍', '花香乌龙', '其他乌龙茶'],
    },
    冲饮滋补: {
      蜂蜜: ['洋槐蜜', '百花蜜', '蜂巢蜜'],
      咖啡: ['咖啡豆', '挂耳咖啡', '速溶咖啡'],
      麦片: ['燕麦片', '混合麦片'],
      保健食品: ['膳食补充剂', '保健茶饮'],
    },
    生鲜水果: {
      柑橘: ['脐橙', '蜜橘', '柚子'],
      苹果: ['红富士', '黄元帅'],
      热带水果: ['芒果', '火龙果', '香蕉'],
    },
    烘焙糕点: { 面包: ['吐司', '法棍', '夹心面包', '其他面包'], 糕点: ['蛋糕', '饼干', '中式糕点'] },
    米面粮油: {
      面粉: ['高筋面粉', '中筋面粉', '低筋面粉'],
      大米: ['粳米', '糯米', '其他大米'],
      食用油: ['菜籽油', '花生油', '其他食用油'],
    },
    新鲜蔬菜: { 蔬菜: ['叶菜', '瓜果菜', '根茎菜', '菌菇', '其他蔬菜'] },
    肉禽蛋: { 鲜肉: ['猪肉', '牛肉', '羊肉'], 禽蛋: ['鸡肉', '鸭肉', '鸡蛋'] },
  },
  家居日用: {
    茶具水具: {
      茶杯: ['品茗杯', '盖碗', '马克杯'],
      茶壶: ['紫砂壶', '陶瓷壶', '玻璃壶'],
      保温杯: ['不锈钢保温杯', '旅行壶'],
    },
    家具灯饰: {
      椅凳: ['餐椅', '休闲椅', '凳子'],
      台灯: ['护眼台灯', '装饰台灯'],
      绿植: ['桌面绿植', '大型绿植', '花盆'],
    },
    文具箱包: {
      本册: ['笔记本', '便签', '手账'],
      双肩包: ['商务双肩包', '学生书包'],
      收纳盒: ['桌面收纳盒', '衣物收纳箱'],
    },
    五金工具: { 手动工具: ['工具套装', '螺丝刀', '扳手'] },
  },
  数码服饰: {
    数码配件: {
      耳机: ['头戴式耳机', '真无线耳机', '有线耳机'],
      移动电源: ['大容量移动电源', '迷你移动电源'],
      数据线: ['快充数据线', '多合一数据线'],
    },
    服装: { T恤: ['短袖T恤', '长袖T恤', '文化衫'], 工作服: ['衬衫工装', '劳保工装', '围裙'] },
  },
}

interface Attr {
  name: string
  /** 1 a text, 2 a text or one of some, 3 one of some, 4 a date, 5 a region. */
  type: 1 | 2 | 3 | 4 | 5
  required?: true
  /** Makes it a number. */
  unit?: string
  tip?: string
  options?: string[]
}

const inDays: Attr = { name: '保质期', type: 1, required: true, unit: '天' }

/**
 * What is asked about goods, by the category that they belong to or that lies above. One of the same name takes the place of
 * that above.
 */
export const attrs: Record<string, Attr[]> = {
  食品饮料: [
    { name: '产地', type: 5, required: true },
    { name: '生产日期', type: 4 },
    { name: '保质期', type: 1, required: true, unit: '个月' },
    { name: '储存方法', type: 1, tip: '如：密封、避光' },
  ],
  茶叶: [
    { name: '净含量', type: 1, required: true, unit: '克' },
    { name: '等级', type: 3, required: true, options: ['特级', '一级', '二级', '三级'] },
    { name: '包装方式', type: 2, options: ['罐装', '袋装', '盒装', '散装'] },
  ],
  生鲜水果: [{ name: '净重', type: 1, required: true, unit: '斤' }],
  烘焙糕点: [inDays, { name: '净重', type: 1, required: true, unit: '克' }],
  米面粮油: [{ name: '净重', type: 1, required: true, unit: '公斤' }],
  新鲜蔬菜: [inDays, { name: '净重', type: 1, required: true, unit: '斤' }],
  肉禽蛋: [inDays, { name: '净重', type: 1, required: true, unit: '斤' }],
  茶具水具: [
    { name: '材质', type: 2, required: true, options: ['陶瓷', '紫砂', '玻璃', '不锈钢'] },
    { name: '容量', type: 1, unit: '毫升' },
  ],
  家具灯饰: [
    { name: '材质', type: 1 },
    { name: '是否需要安装', type: 3, options: ['是', '否'] },
  ],
  文具箱包: [{ name: '材质', type: 1 }],
  数码配件: [
    { name: '保修期', type: 1, unit: '个月' },
    { name: '接口', type: 2, options: ['Type-C', 'Lightning', 'USB-A', '蓝牙'] },
  ],
  服装: [
    { name: '面料', type: 2, required: true, options: ['纯棉', '涤棉', '亚麻'] },
    { name: '适合季节', type: 3, options: ['四季', '春秋', '夏季', '冬季'] },
  ],
}

/** By which specs all goods of a category differ, and what there usually is. */
export const specs: Record<string, [name: string, ...values: string[]][]> = {
  服装: [
    ['颜色', '白色', '黑色', '灰色', '藏青', '卡其'],
    ['尺码', 'S', 'M', 'L', 'XL', 'XXL'],
  ],
}

export const brands: Record<string, string[]> = {
  茶叶: ['青禾', '云雾山', '一叶红', '溪山'],
  茶具水具: ['陶然', '青禾', '白瓷坊'],
  数码配件: ['音享', '电小宝', '木棉'],
  服装: ['素衣', '经纬', '木棉'],
}

/** Where the brand should be told. */
export const branded = ['数码配件']

/** Where only organisations may sell that have shown their qualification for it. */
export const regulated = ['保健食品']
