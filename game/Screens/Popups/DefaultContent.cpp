#include "DefaultContent.h"

#include "QVDefaultContent.h"

DefaultContent::DefaultContent(ContentStack& host, Params) : Popup(host) {
  letsBeneathShow = true;
  insertPlaceholder(*insert(make<Group>()), 0, 0);
}
