#include "ContentStack.h"

#include "Console.h"
#include "DefaultContent.h"

Ref<Popup> ContentStack::push(const std::string& module, const Value& params) {
  const auto found = app().modules.require(module).as<PopupModule>();
  const Ref<Popup> popup = found ? found->make(*this, params) : Ref<Popup>(make<DefaultContent>(*this));
  pushContentAndStart(Ref<Content>(popup));
  return popup;
}

Ref<Popup> ContentStack::peekContent(int position) const { return QVContentStack::peekContent(position).as<Popup>(); }

void ContentStack::popContent() {
  if (isEmpty()) {
    app().console.print("ContentStack : Warning : attempting to popContent an empty contentStack");
  } else {
    QVContentStack::popContent();
  }
}
