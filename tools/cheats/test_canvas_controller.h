#pragma once
// TestCanvasController: the developers' shortcuts over a scene. A button shows and hides the panel; in it, groups of rows wait behind
// their names, one open at a time, so that the game stays in sight. Scenes say what there is like a page of the console does:
//
//   std::vector<Group> Groups() override {
//     return {{"Garden", [](Page& page) { page.Button("Grow all", Garden::GrowAll); }}};
//   }
//
// Everything here calls what the game itself or its players' buttons call.

#include "game/core/words.h"
#include "tools/console/page.h"

class TestCanvasController : public Component {
 public:
  using Page = Quillon::Utils::Debug::Console::Page;
  struct Group {
    std::string name;
    Page::Filling fill;
  };

  Ref<Object> canvas;  // the panel
  FIELDS(NEEDED(canvas))

  void OnCreated() override;
  void ToggleEnableCanvas();

 protected:
  virtual std::vector<Group> Groups() { return {}; }  // none in the little games, which have levels instead

 private:
  void Fill(Page& page);
  void FillLevels(Page& page);
  Ref<Page> page_;
  int open_ = -1;
  std::string level_;  // as it was typed
};

// What rooms, the map and the garden share: coins, and the date with its guests.
class MapAndRoomTestCanvasController : public TestCanvasController {
 public:
  MORE_FIELDS(TestCanvasController)
  int selectedDay = 25, selectedMonth = 3, selectedYear = engine::DateTime::NowLocal().year;

  void SelectDay(int index);
  void SelectMonth(int index);
  void SelectYear(int index);

 protected:
  std::vector<Group> Groups() override;
  virtual void FillGeneralCheats(Page& page);

 private:
  void FillHolidayCheats(Page& page);
  int DaysInMonth() const { return engine::DateTime::DaysInMonth(selectedYear, selectedMonth); }
  void KeepDayInMonth();
  const int firstYear_ = selectedYear - 1;
};

class RoomTestCanvasController : public MapAndRoomTestCanvasController {
 public:
  MORE_FIELDS(MapAndRoomTestCanvasController)

 protected:
  std::vector<Group> Groups() override;
  void FillGeneralCheats(Page& page) override;

 private:
  void FillNeeds(Page& page);
  int selectedNeed_ = 0;
};

class MapTestCanvasController : public MapAndRoomTestCanvasController {
 public:
  MORE_FIELDS(MapAndRoomTestCanvasController)

 protected:
  std::vector<Group> Groups() override;
  void FillGeneralCheats(Page& page) override;
};

class SanctuaryTestCanvasController : public MapAndRoomTestCanvasController {
 public:
  MORE_FIELDS(MapAndRoomTestCanvasController)

 protected:
  void FillGeneralCheats(Page& page) override;
};
