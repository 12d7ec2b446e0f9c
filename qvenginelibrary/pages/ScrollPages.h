#pragma once

#include "LineMosaic.h"
#include "LineMosaicScroll.h"
#include "LineMosaicSnapScroll.h"
#include "LineSnapScroll.h"

/// A long row of pages, of which only those exist that can be seen. One of three controllers moves them:
/// `LineMosaicScroll`, `LineMosaicSnapScroll` or `LineSnapScroll`. It has to live for that.
///
///     const auto wheel = insert(make<ScrollPages<LineMosaicSnapScroll>>(
///         {.model = {.maxLimitedSize = 80, .minScrollableSize = -60, .maxScrollableSize = 60},
///          .controller = {.scrollSize = 120, .touchAreaOffset = {0, -60}}}));
///     for (const int year : years) wheel->model->insertBuilder(make<PageBuilder>(Point{80, 24}, [year] { ... }));
///     wheel->controller->focusOnItem(12);
template <class Controller>
class ScrollPages : public LivingGroup {
 public:
  struct Params {
    typename LineMosaic::Params model{};
    typename Controller::Params controller{};
    Ref<LivingGroup> content{};  ///< to hold the pages; absent is a plain group
    GameObjectNotifications gameObjectNotifications{};
  };

  explicit ScrollPages(Params params)
      : LivingGroup(params.gameObjectNotifications),
        content(insert(params.content ? params.content : make<LivingGroup>())),
        model(make<LineMosaic>(content, std::move(params.model))),
        controller(insert(1, make<Controller>(content, model, std::move(params.controller)))) {}

  const Ref<LivingGroup> content;
  const Ref<LineMosaic> model;
  const Ref<Controller> controller;
};
