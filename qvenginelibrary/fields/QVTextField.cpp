#include "QVTextField.h"

#include "QVBackKeyListeners.h"
#include "QVStyle.h"

namespace {

constexpr double kTextTop = -0.5, kRaised = 3;  // in font sizes, and in units

TextInput::Params inputOf(const QVTextFieldParams& params) {
  return {.text = params.text,
          .width = params.width,
          .height = 2 * params.size,
          .isSecure = params.isPasswordField,
          .inputType = params.inputType,
          .font = params.textFieldFont.value_or(params.font),
          .fontSize = params.size,
          .align = params.align,
          .color = {params.color.r, params.color.g, params.color.b}};
}

}  // namespace

QVTextField::QVTextField(const Params& params)
    : EditableText(inputOf(params), params.maxLength, params.callback), params(params) {
  x = params.x;
  y = params.y;
  if (params.backgroundImageParams) insert(QVStyle->newImage(*params.backgroundImageParams));
  textGroup = insert(make<Group>());
  textGroup->mask = params.maskParams;
  addParts(*textGroup, {});
}

void QVTextField::onStart() {
  if (!hasParts()) addParts(*textGroup, {});
}

Ref<DisplayObject> QVTextField::newTextArea(const std::string& shown) {
  const auto label = QVText->newText(
      {.text = shown, .width = params.width, .font = params.font, .fontSize = params.size, .align = params.align});
  label->y = label->height() / 2;
  label->fill = params.color;
  auto area = make<Group>();
  area->insert(make<Rect>(0, label->y, label->width(), label->height()))->fill = params.backgroundColor;
  area->insert(label);
  area->x = params.xOffset;
  area->y = params.yOffset + kTextTop * params.size - kRaised;
  return area;
}

bool QVTextField::announceStart() { return params.onStartCallback && params.onStartCallback(*this); }

void QVTextField::addEditableTextField() {
  if (!hasParts() || isInputOpen()) return;
  QVBackKeyListeners->insertBackKeyListener(*this, [this] { cancelInputTextClosure(); });
  EditableText::addEditableTextField();
}

void QVTextField::cancelInputTextClosure() {
  if (isInputOpen()) endEditing();
}

void QVTextField::closeInput() {
  if (isInputOpen()) QVBackKeyListeners->removeBackKeyListener(*this);
  EditableText::closeInput();
}

void QVTextField::announceEnd() { params.onSubmitCallback(*this, std::string(text())); }
