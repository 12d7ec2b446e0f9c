#include "NotReadyYet.h"

#include "NativeInterface.h"
#include "QVI18n.h"

void tellNotReadyYet() {
  app().native.showAlert(QVI18n->t("QV Not Ready Title"), QVI18n->t("QV Not Ready Description"),
                         {QVI18n->t("QV Generic Confirm")});
}
