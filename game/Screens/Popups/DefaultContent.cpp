#include "DefaultContent.h"

#include "QVDefaultContent.h"

DefaultContent::DefaultContent(ContentStack& host, Params) : Popup(host) { insertPlaceholder(*this, 0, 0); }
