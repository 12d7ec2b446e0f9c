#pragma once

#include <cstddef>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "LivingGroup.h"
#include "ScrollAxis.h"
#include "StyleSheet.h"

/// A finger that was lifted on a row of a table.
struct TableRowEvent : TouchEvent {
  TableRowEvent(const TouchEvent& touch, std::size_t number, const Value& content)
      : TouchEvent(touch), id(number), data(content) {}

  std::size_t id;  ///< from 1, in the order of the table
  const Value& data;
};

/// A column of rows, one for each value of its data, which the player drags and throws. There are only as many row
/// objects as fill the view, and they are used again and again: ten thousand rows scroll as easily as twenty. It works
/// while it lives.
///
///     insert(make<QVTableView>({.data = names, .top = 60, .onRelease = [this](TableRowEvent& row) {
///                                 invite(row.data.get(""));
///                               }}));
class QVTableView : public LivingGroup {
 public:
  struct Params {
    std::vector<Value> data{};         ///< texts; or records, for categories and a `callback` of one's own
    double top = 20, bottom = 48;      ///< margins of the view, within the content area
    double rowSize = 60;               ///< from one row to the next
    ImageParams default_{}, over{};    ///< fill a row, as it is and while it is pressed
    double bgWidth = 0, bgHeight = 0;  ///< of both; 0 is as wide as the content area, and as high as a row
    double offsetX = 0;                ///< where they begin
    std::optional<Colour> backgroundColor{};
    /// The field of the records that names their category. Rows stand under the header of theirs, which stays in the
    /// view for as long as they do.
    std::string cat{};
    std::vector<std::string> order{};  ///< the categories that come first; the others follow as the data brings them
    ImageParams categoryBackground{};  ///< of the headers; absent is a plain band
    /// Makes what a row shows, from its top left corner on; absent is a text.
    std::function<Ref<DisplayObject>(const Value& data)> callback{};
    Callback<TableRowEvent&> onRelease{};
  };

  explicit QVTableView(Params params);

  /// From now on the row that was touched last stays highlighted.
  void enableSelected() { isSelectionEnabled = true; }
  /// Brings `listItems` to that place, or to the nearest one that it can have: 0 shows the first row, and the more
  /// negative it is, the further down the view is.
  void scrollTo(double yVal = 0, double timeVal = 400);
  /// Ends every movement and takes all rows off.
  void cleanUp();

  /// The rows that there are at the moment. Its `y` says how far they have been scrolled.
  const Ref<Group> listItems;
  const double viewSize;

 protected:
  ~QVTableView() override;
  void onStart() override;
  void onStop() override;
  void onPause() override;

 private:
  struct Row;
  struct Category {
    std::string name;
    std::size_t firstRow;
    double y;  // of its header
  };
  struct Drag {
    std::optional<TouchId> finger;
    Ref<Row> row;  // absent on a header
    double startY, lastY;
    double pressTime;
    bool isHighlightPending;
  };

  void arrange(std::vector<Value> data);
  Ref<Row> newListItem();
  Ref<Group> newHeader(const std::string& name);
  Ref<Image> newBackground(ImageParams picture, double height) const;

  // What is where. Rows count from 0 in here.
  std::size_t categoryAt(double offset) const;
  double endOfCategory(std::size_t category) const;
  std::ptrdiff_t rowAt(double offset) const;
  double offsetOf(std::size_t row) const;
  double lowest() const;
  bool showsFirst() const { return firstShown == 0; }
  bool showsLast() const { return firstShown + listItems->numChildren() == itemData.size(); }

  Row& shownRow(std::size_t position) const;
  void updateRender();
  void render(Row& row, std::size_t number);
  void moveCat();

  bool press(const TouchEvent& event, Row* row);
  bool touch(const TouchEvent& event);
  void follow(const TouchEvent& event);
  void release(const TouchEvent& event);
  void tap(const TouchEvent& event, const Row& row);
  void highlight(std::size_t id);

  void enterFrame(const FrameEvent& frame);
  void showHighlight(double now);
  void trackVelocity(double now);
  void scrollList(double now);
  std::optional<double> placeToRest() const;
  void easeTo(double place, double time);
  void halt();
  void rest();

  Params params;
  const double rowWidth, headerSize;
  std::vector<Value> itemData;  // in the order of the table
  std::vector<Category> categories;
  double contentSize = 0;

  const Ref<Group> headers;
  std::map<std::size_t, Ref<Group>> headersInView;  // by the number of their category
  std::size_t firstShown = 0;
  std::size_t highlighted = 0;  // the id of a row, or none
  bool isSelectionEnabled = false;

  std::optional<Drag> drag;
  bool isGliding = false;
  ScrollInertia velocity;                    // units per millisecond
  double lastGlide = 0;                      // when it was
  double lastTracked = 0, trackedPlace = 0;  // when the velocity was measured, and where the rows were then
  Ref<Transition> tween;                     // to where they were sent, or back from beyond an end
};
