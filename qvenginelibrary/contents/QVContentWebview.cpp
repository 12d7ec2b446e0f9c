#include "QVContentWebview.h"

#include "ButtonBasic.h"
#include "Http.h"
#include "NativeInterface.h"
#include "QVBackKeyListeners.h"
#include "QVI18n.h"
#include "QVStyle.h"
#include "QVTouchLocker.h"

namespace {

constexpr char kCloseButton[] = "qvenginelibrary/QVAssets/QVClose_button.png";
constexpr double kHeaderHeight = 44;  // so is the size of the button
constexpr double kTouchMargin = 4;
const Colour kBackground(0.17);

constexpr int kCancelledLoad = -999;

}  // namespace

QVContentWebview::QVContentWebview(const Params& params) : params(params) {
  insert(newGlobalLocker(kTouchMargin));
  insert(make<Rect>(centerX, centerY, screenWidth, screenHeight))->fill = kBackground;
  insertHeader();
  isVisible = false;
}

QVContentWebview::~QVContentWebview() = default;

void QVContentWebview::insertHeader() {
  const double middle = screenTop + kHeaderHeight / 2;
  insert(QVStyle->newText(params.titleStyle, {.label = params.title, .x = centerX, .y = middle}));
  insert(make<ButtonBasic>({.x = screenRight - kHeaderHeight / 2,
                            .y = middle,
                            .contents = Image::fromFile(kCloseButton, kHeaderHeight, kHeaderHeight),
                            .onRelease = [this] { finish(); }}));
}

void QVContentWebview::onStart() {
  if (!parent()) app().stage.insert(Ref<DisplayObject>(this));
  QVBackKeyListeners->insertBackKeyListener(*this, [this] { finish(); });
  view = app().native.newWebView({screenLeft, screenTop + kHeaderHeight, screenRight, screenBottom},
                                 [page = Weak<QVContentWebview>(this)](WebRequestEvent& request) -> Value {
                                   const auto open = page.lock();
                                   return open && !open->isDestroyed() && open->urlRequest(request);
                                 });
  isVisible = true;
  if (withoutWebScheme(params.link).empty()) return leaveWithError();
  view->request(params.link);
}

/// Answers whether it may load.
bool QVContentWebview::urlRequest(const WebRequestEvent& request) {
  if (request.errorCode == 0 || request.errorCode == kCancelledLoad) {
    return !params.urlRequestListener || params.urlRequestListener(*this, request);
  }
  leaveWithError();
  return false;
}

void QVContentWebview::leaveWithError() {
  app().native.showAlert(QVI18n->t("QV Internet Error Title"), QVI18n->t("QV Internet Error Description"),
                         {QVI18n->t("QV Generic Confirm")});
  startTimer(1, [this] { finish(); });
}

void QVContentWebview::onStop() {
  QVBackKeyListeners->removeBackKeyListener(*this);
  view->remove();
  isVisible = false;
  params.onClose(*this);
  destroy();
}
