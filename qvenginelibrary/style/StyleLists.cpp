#include "QVScrollList.h"
#include "QVStyle.h"

Ref<ScrollView> StyleFactory::newScrollView(const StyleOf<ScrollViewStyle>& wanted, const ScrollViewParams& params) {
  ScrollView::Params view = getStyle(wanted, &StyleSheet::scrollView, "newScrollView", params.styleSheet);
  view.left = params.left;
  view.top = params.top;
  view.width = params.width;
  view.height = params.height;
  view.scrollWidth = params.scrollWidth;
  view.scrollHeight = params.scrollHeight;
  return make<ScrollView>(std::move(view));
}

Ref<ScrollList> StyleFactory::newTableView(const StyleOf<TableViewStyle>& wanted, ScrollListParams params,
                                           const SheetChoice& styleSheet) {
  const TableViewStyle style = getStyle(wanted, &StyleSheet::tableView, "newTableView", styleSheet);
  if (!style.orientation) return {};
  params.orientation = *style.orientation;
  params.scrollMaskFile = style.mask;
  params.xOffset = style.xOffset;
  params.yOffset = style.yOffset;
  params.headerPreviousOffSet = style.headerPreviousOffSet;
  params.headerNextOffSet = style.headerNextOffSet;
  params.disableFocus = params.disableFocus || style.disableFocus;
  if (!params.leftBorder) params.leftBorder = style.leftBorder;
  if (!params.rightBorder) params.rightBorder = style.rightBorder;
  if (!params.topBorder) params.topBorder = style.topBorder;
  if (!params.bottomBorder) params.bottomBorder = style.bottomBorder;
  auto list = make<ScrollList>(std::move(params));
  list->mask.x = style.maskX.value_or(list->mask.x);
  list->mask.y = style.maskY.value_or(list->mask.y);
  return list;
}

Value StyleFactory::getCellStyle(const StyleOf<Value>& style, const SheetChoice& styleSheet) {
  return getStyle(style, &StyleSheet::cell, "getCellStyle", styleSheet);
}
