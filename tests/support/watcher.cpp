#include "support/watcher.h"

#include <cmath>
#include <set>

#include "engine/draw/camera.h"
#include "engine/draw/particles.h"
#include "engine/draw/renderer.h"
#include "engine/input/hit.h"
#include "engine/physics/physics.h"
#include "engine/scene/running.h"
#include "engine/skeleton/skeleton_player.h"
#include "engine/ui/painting.h"
#include "engine/ui/widgets.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/minigames/find_bunnies/bunny.h"
#include "game/minigames/find_bunnies/camera_movement_controller.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/room/company/close_up_wrapper.h"
#include "support/drawn.h"

using namespace engine;

namespace {

constexpr float kWidest = 100, kStep = 6;  // of scenes; from one view to the next
constexpr int kFingertip = 20;             // places: a circle 5 % of the screen's height wide
constexpr float kWhole = 0.75f;            // of a button, or one takes it for half of one
constexpr float kMost = 0.6f;              // of what one sees of a thing answers; the rest are ribbons, ears and tails
constexpr int kBeside = 8;                 // so far around a button one looks for the end of its touch area

constexpr Vec2 kTipOfHand{0.33f, 0.893f};  // in its picture
// These lead from one thing to another, and are seldom on either.
const std::set<std::string> kLeadingHands = {"Guide", "Drag"};

std::string PathOf(const Object& object) { return (object.Parent() ? PathOf(*object.Parent()) + "/" : "") + object.Name(); }

// Who gets what a finger does on an object.
const Object* HandlerOf(const Object* from) {
  constexpr unsigned hooks = Component::kPointerDown | Component::kPointerUp | Component::kPointerClick | Component::kPotentialDrag |
                             Component::kBeginDrag | Component::kDrag | Component::kEndDrag;
  for (const Object* at = from; at; at = at->Parent())
    for (const auto& component : at->Components())
      if (component->IsRunning() && (component->Type().hooks & hooks)) return at;
  return nullptr;
}

bool IsHand(const Image& one) { return one.sprite.Name().starts_with("ui/panels:hint-hand"); }

// Who is before something only for a moment: pets walk on, and may be carried off.
bool GoesAway(const Object& other) { return other.Get<PetBehaviour>() || other.Get<CloseUpController>(); }

bool IsOnScreen(const Object& object) {  // not in the world
  const Canvas* canvas = object.GetInParents<Canvas>();
  return canvas && !canvas->IsInWorld();
}

bool CoversTheScreen(const Object& element) {
  if (!element.Rectangle()) return false;
  const auto corners = element.Rectangle()->WorldCorners();
  const Vec2 room = Screen::Size() * 0.03f;
  return corners[0].x <= room.x && corners[0].y <= room.y && corners[2].x >= Screen::Size().x - room.x &&
         corners[2].y >= Screen::Size().y - room.y;
}

}  // namespace

// One look at the screen.
class Watcher::Glance {
 public:
  explicit Glance(Watcher& watcher) : watcher_(watcher) {
    for (int place = 0; place < drawn_.Count(); ++place)
      for (const Object* top : {drawn_[place].world, drawn_[place].element})
        for (const Object* at = top; at && shown_.insert(at).second;) at = at->Parent();
  }

  void LookAtThings() {
    FindThings();
    for (int place = 0; place < drawn_.Count(); ++place) {
      if (Thing* thing = ThingOf(drawn_[place].world)) thing->places.push_back(place);
      if (Thing* thing = ThingOf(drawn_[place].element)) thing->places.push_back(place);
    }
    for (auto& [body, thing] : things_) Judge(thing);
  }

  void LookAtHands() {
    EachRunning<Image>([&](Image& one) {
      if (!IsHand(one)) return;
      const Box2 area = one.object().Rectangle()->Local();
      JudgeHand(one.object(), one.object().ToWorld({area.min + area.Size() * kTipOfHand, 0}));
    });
    EachRunning<SkeletonPlayer>([&](SkeletonPlayer& one) {
      const Object& hand = dynamic_cast<Component&>(one).object();
      if (one.skeleton.Name().ends_with("-hand")) JudgeHand(hand, hand.Position());
    });
  }

  // One opens the other and then lies over it; if both answer, nobody knows which one counts.
  void LookAtPanels() {
    if (!PanelsController::instance) return;
    std::vector<const Object*> answering;
    for (const Ref<Object>& panel : PanelsController::instance->panels)
      if (panel && panel->IsActiveInHierarchy() && Answers(*panel)) answering.push_back(panel.get());
    for (std::size_t i = 1; i < answering.size(); ++i)
      watcher_.told_[PathOf(*answering[i])] = "and " + PathOf(*answering[i - 1]) + " are open, and neither opened the other";
  }

  // A panel that went and left its shade behind takes all taps, and nobody knows why.
  void LookAtShade() {
    if (!cover_ || drawn_.Size(*cover_) == 0 || (ScenesManagement::instance && ScenesManagement::instance->IsFading())) return;
    for (int place = 0; place < drawn_.Count(); ++place)
      if (const Object* top = drawn_[place].element; top && top != cover_ && drawn_.IsOver(*top, *cover_)) return;
    watcher_.told_[PathOf(*cover_)] = "lies over everything, with no panel on it";
  }

  // Whoever comes in to a wish finds what it asks for without a search.
  void LookAtWishes() {
    for (const auto* pet : Pet::RoomPetBehaviour::PetsInRoom()) {
      const auto* need = pet->GetCurrentNeed();
      const auto* wished = need ? ActionControllerBase::GetSpecificAction(need->state) : nullptr;
      if (!wished) continue;
      for (const auto& [body, thing] : things_) {
        if (!body->IsInside(wished->object()) || !thing.isAsked || thing.places.empty()) continue;
        const Object* over = AnswerAt(MiddleOf(thing.places)).handler;  // often the pet, which is on its way there
        if (IsCutOff(thing)) watcher_.told_[PathOf(*body)] = "is wished for, and cut off in the first view";
        else if (over && IsOnScreen(*over))
          watcher_.told_[PathOf(*body)] = "is wished for, and lies under " + PathOf(*over) + " in the first view";
      }
    }
  }

  // What stands above somebody's head goes with them.
  void LookAtBubbles() {
    EachRunning<Canvas>([&](Canvas& canvas) {
      if (!canvas.IsInWorld() || canvas.IsNested() || !shown_.contains(&canvas.object())) return;
      const auto* owner = canvas.object().Parent() ? canvas.object().Parent()->GetInParents<SortingGroup>() : nullptr;
      if (!owner) return;
      const auto figures = owner->object().GetAllInChildren<Renderer>();
      if (std::ranges::none_of(figures, [](const Renderer* one) { return !dynamic_cast<const CanvasRenderer*>(one); }))
        watcher_.told_[PathOf(canvas.object())] = "is shown, but " + owner->Name() + " is hidden";
    });
  }

 private:
  // Something that can be touched, and all that is seen of it.
  struct Thing {
    const Object* body = nullptr;
    bool isAsked = true;
    std::vector<int> places;
  };
  struct Answer {
    const Object *target = nullptr, *handler = nullptr;
  };

  void FindThings() {
    EachRunning<Graphic>([&](Graphic& one) {
      if (!one.catchesHits || !Surroundings::Of(one.object()).catchesHits) return;
      handlers_.insert(HandlerOf(&one.object()));
      if (IsOnScreen(one.object()) && CoversTheScreen(one.object()) && (!cover_ || drawn_.IsOver(one.object(), *cover_)))
        cover_ = &one.object();
    });
    LayerMask touched{0};
    EachRunning<Camera>([&](Camera& camera) { touched.bits |= camera.layers.bits & camera.touchLayers.bits; });
    EachRunning<Collider>([&](Collider& one) {
      if (touched.Has(one.object().Layer())) handlers_.insert(HandlerOf(&one.object()));
    });
    handlers_.erase(nullptr);
    for (const Object* handler : handlers_)
      if (const Object* body = BodyOf(*handler)) Add(*handler, *body);
  }
  void Add(const Object& handler, const Object& body) {
    Thing& thing = things_[&body];
    thing.body = &body;
    if (IsCovered(body) || (watcher_.within_ && !body.IsInside(*watcher_.within_))) thing.isAsked = false;
    if (const auto* button = handler.Get<Selectable>(); button && !button->CanInteract()) thing.isAsked = false;
    if (!IsOnScreen(body) && GameManager::instance && GameManager::instance->InputShouldBeBlocked()) thing.isAsked = false;
  }
  // A thing's touch area often hangs below its picture.
  const Object* BodyOf(const Object& handler) const {
    if (shown_.contains(&handler)) return &handler;
    const Object* at = handler.Get<SortingGroup>() ? nullptr : handler.Parent();  // who is out of sight isn't what they hide in
    while (at && drawn_.Size(*at) == 0) at = at->Get<SortingGroup>() ? nullptr : at->Parent();
    return at;
  }
  Thing* ThingOf(const Object* drawn) {
    if (!drawn) return nullptr;
    const auto [known, isNew] = thingOf_.try_emplace(drawn);
    if (!isNew) return known->second;
    if (const auto* hand = drawn->Get<Image>(); hand && IsHand(*hand)) return nullptr;  // it lies over what it points at
    const auto own = things_.find(drawn);
    Thing* thing = own != things_.end() ? &own->second : ThingOf(drawn->Parent());
    return thingOf_[drawn] = thing;
  }

  const Answer& AnswerAt(int place) {
    const auto [known, isNew] = answers_.try_emplace(place);
    if (isNew) {
      Hit hit = HitInterface(drawn_.At(place));
      if (!hit.object) hit = HitWorld(drawn_.At(place));
      known->second = {hit.object, HandlerOf(hit.object)};
    }
    return known->second;
  }
  // Below a start screen, a panel's shade or a curtain nothing is asked.
  bool IsCovered(const Object& object) const {
    return cover_ && (!IsOnScreen(object) || cover_ == &object || drawn_.IsOver(*cover_, object));
  }

  // Where a finger goes for it: in the middle of the largest piece that is seen.
  int MiddleOf(const std::vector<int>& places) const {
    std::unordered_map<int, int> squares;  // the largest one with its upper right corner there; places come row by row
    const auto at = [&](int place) {
      const auto found = squares.find(place);
      return found == squares.end() ? 0 : found->second;
    };
    int best = places.front(), largest = 0;
    for (const int place : places) {
      const int left = place % drawn_.Columns() ? place - 1 : -1, below = place - drawn_.Columns();
      const int side = squares[place] = 1 + std::min({at(left), at(below), left < 0 ? 0 : at(below - 1)});
      if (side > largest) largest = side, best = place;
    }
    return best - largest / 2 * (drawn_.Columns() + 1);
  }

  void Judge(const Thing& thing) {
    if (!thing.isAsked || thing.places.empty()) return;
    int size = 0;
    for (const auto& [object, its] : thingOf_)
      if (its == &thing) size += drawn_.Size(*object);
    const bool hides = thing.body->Get<FindBunnies::Bunny>();                // and is to be found by what peeps out
    if (static_cast<int>(thing.places.size()) * 2 < size && !hides) return;  // its neighbours hide it
    if (IsScrolledAway(thing)) return;
    if (IsOnScreen(*thing.body)) LookBeside(thing), LookAtRims(*thing.body);
    else if (IsCutOff(thing)) return;  // another view shows it better
    const int middle = MiddleOf(thing.places);
    const auto [known, isNew] = watcher_.things_.try_emplace(thing.body);
    if (isNew || !known->second.problem.empty())
      known->second = {const_cast<Object*>(thing.body), PathOf(*thing.body), ProblemOf(thing, middle)};
  }

  bool IsCutOff(const Thing& thing) const {
    return std::ranges::any_of(thing.places, [&](int place) {
      const int column = place % drawn_.Columns();
      return column == 0 || column == drawn_.Columns() - 1;
    });
  }

  // At the edge of its list, where not even its middle is seen.
  bool IsScrolledAway(const Thing& thing) const {
    if (!thing.body->Rectangle() || !thing.body->GetInParents<ScrollView>()) return false;
    const auto corners = thing.body->Rectangle()->WorldCorners();
    const Vec2 middle = Vec2(corners[0] + corners[2]) * 0.5f / Screen::Size() * Vec2(drawn_.Columns(), drawn_.Rows());
    const std::set<int> seen(thing.places.begin(), thing.places.end());
    return !IsNear(seen, static_cast<int>(middle.x), static_cast<int>(middle.y));
  }

  void LookAtRims(const Object& button) {
    if (!button.Rectangle() || button.GetInParents<RectangleMask>()) return;  // lists can be scrolled
    if (button.GetInParents<ScrollView>()) return;
    const auto corners = button.Rectangle()->WorldCorners();
    const Box2 all{Vec2(glm::min(corners[0], corners[2])), Vec2(glm::max(corners[0], corners[2]))};  // it may be turned
    const Box2 seen{glm::max(all.min, Vec2(0)), glm::min(all.max, Screen::Size())};
    const Vec2 part = seen.Size() / glm::max(all.Size(), Vec2(1));
    if (button.Get<Selectable>() && std::min(part.x, part.y) < kWhole) watcher_.told_[PathOf(button)] = "is half outside of the screen";
  }

  // A button may be touched a little beside its picture, but not so far that it takes the taps of what one sees there.
  void LookBeside(const Thing& button) {
    glm::ivec2 low{drawn_.Columns(), drawn_.Rows()}, high{0, 0};
    const std::set<int> own(button.places.begin(), button.places.end());
    for (const int place : own) {
      const glm::ivec2 at{place % drawn_.Columns(), place / drawn_.Columns()};
      low = glm::min(low, at), high = glm::max(high, at);
    }
    std::map<const Thing*, int> taken;
    for (int y = std::max(0, low.y - kBeside); y <= std::min(drawn_.Rows() - 1, high.y + kBeside); ++y)
      for (int x = std::max(0, low.x - kBeside); x <= std::min(drawn_.Columns() - 1, high.x + kBeside); ++x) {
        const int place = y * drawn_.Columns() + x;
        const Thing* other = drawn_[place].element ? nullptr : ThingOf(drawn_[place].world);
        if (!other || !other->isAsked || IsNear(own, x, y)) continue;
        const Object* handler = AnswerAt(place).handler;
        if (handler && handler->IsInside(*button.body)) ++taken[other];
      }
    for (const auto& [other, count] : taken)
      if (count >= kFingertip)
        watcher_.told_[PathOf(*button.body)] = "takes the taps of " + PathOf(*other->body) + ", which one sees beside it";
  }
  bool IsNear(const std::set<int>& places, int x, int y) const {
    for (int down = -3; down <= 3; ++down)
      for (int right = -3; right <= 3; ++right)
        if (places.contains((y + down) * drawn_.Columns() + x + right)) return true;
    return false;
  }

  std::string ProblemOf(const Thing& thing, int middle) {
    const auto answers = [&](int place) {
      const Object* handler = AnswerAt(place).handler;
      return handler && (handler->IsInside(*thing.body));
    };
    if (!answers(middle)) {
      const Object* other = AnswerAt(middle).handler;
      if (other && other->Get<FindBunnies::Bunny>()) return "";  // who hides behind it is found first
      if (other && GoesAway(*other)) return "";
      const Vec2 at = drawn_.At(middle) / Screen::Size() * 100.0f;
      return (other ? "answers as " + PathOf(*other) : "doesn't answer") +
             Format(" in its middle, at {0:0} % and {1:0} % of the window", at.x, at.y);
    }
    int large = 0, free = 0;
    for (const int place : thing.places) {
      const Object* handler = AnswerAt(place).handler;
      if (handler && (handler->Get<FindBunnies::Bunny>() || (IsOnScreen(*handler) && !IsOnScreen(*thing.body)))) continue;
      ++free, large += answers(place);
    }
    if (free >= kFingertip && static_cast<float>(large) < static_cast<float>(free) * kMost)
      return Format("answers on {0} of {1} places where one sees it", large, free);
    if (large >= kFingertip) return "";
    // Touch areas may be larger than a small picture.
    const int column = middle % drawn_.Columns(), row = middle / drawn_.Columns();
    large = 0;
    for (int y = std::max(0, row - 4); y <= std::min(drawn_.Rows() - 1, row + 4); ++y)
      for (int x = std::max(0, column - 4); x <= std::min(drawn_.Columns() - 1, column + 4); ++x)
        large += answers(y * drawn_.Columns() + x);
    return large >= kFingertip ? "" : "answers on less than a fingertip";
  }

  void JudgeHand(const Object& hand, Vec3 tip) {
    if (drawn_.Size(hand) == 0 || kLeadingHands.contains(hand.Name())) return;
    if (IsCovered(hand)) return;
    const int place = drawn_.PlaceAt(IsOnScreen(hand) ? Vec2(tip) : Vec2(Camera::Main()->WorldToScreen(tip)));
    if (place < 0 && !IsOnScreen(hand)) return;  // another view shows it better
    if (place < 0) watcher_.told_[PathOf(hand)] = "points outside of the screen";
    else if (!AnswerAt(place).handler) watcher_.told_[PathOf(hand)] = "points at nothing that answers";
  }

  bool Answers(const Object& panel) {
    return std::ranges::any_of(panel.GetAllInChildren<Button>(), [&](const Button* button) {
      if (!button->IsRunning() || !button->CanInteract()) return false;
      const auto corners = button->object().Rectangle()->WorldCorners();
      const int middle = drawn_.PlaceAt(Vec2(corners[0] + corners[2]) * 0.5f);
      return middle >= 0 && AnswerAt(middle).handler && AnswerAt(middle).handler->IsInside(button->object());
    });
  }

  Watcher& watcher_;
  const Drawn drawn_;
  const Object* cover_ = nullptr;  // what lies over everything: a start screen, the shade of a panel
  std::set<const Object*> shown_, handlers_;
  std::map<const Object*, Thing> things_;
  std::unordered_map<const Object*, Thing*> thingOf_;
  std::unordered_map<int, Answer> answers_;
};

void Watcher::Look(bool isFirstView) {
  ++looks_;
  Glance glance(*this);
  glance.LookAtThings();
  if (isFirstView) glance.LookAtWishes(), glance.LookAtShade();
  glance.LookAtHands();
  glance.LookAtPanels();
  glance.LookAtBubbles();
}

void Watcher::LookAround(Driver& play) {
  Look(true);
  LookThroughLists(play);
  if (GameManager::instance->InputShouldBeBlocked()) return;
  if (CameraMovementController::instance) LookAlong(play);
  if (FindBunnies::CameraMovementController::instance) LookAlongTheFair(play);
}

void Watcher::LookAlongTheFair(Driver& play) {
  const auto& view = *FindBunnies::CameraMovementController::instance;
  const Vec3 start = view.object().Position();
  for (float x = view.MinX(); x < view.MaxX() + kStep; x += kStep) {
    view.object().SetPosition({x, start.y, start.z});  // it stays within its bounds by itself
    play.Frames(2);
    Look();
  }
  view.object().SetPosition(start);
  play.Frames(2);
}

void Watcher::LookAlong(Driver& play) {
  CameraMovementController& view = *CameraMovementController::instance;
  const float start = view.GetCurrentPosition().x;
  if (view.GetMinMaxDistance() < kWidest) view.SetCameraToLeftSide();  // the garden is a ring
  const float first = view.GetCurrentPosition().x;
  for (float last = -kInfinity, now = first; now > last + 0.01f && now < first + kWidest; now = view.GetCurrentPosition().x) {
    play.Frames(2);
    Look();
    LookThroughLists(play);  // a part of the garden brings its own
    last = now;
    view.UpdateHorizontalPosition(last + kStep);
  }
  // Somebody may just have walked by or be part of a crowd, and trays lie in the middle.
  for (const float beside : {0.0f, -kStep, kStep})
    for (const auto& [body, thing] : things_) {
      if (thing.problem.empty() || !thing.body || IsOnScreen(*thing.body)) continue;
      view.UpdateHorizontalPosition(thing.body->Position().x + beside);
      play.Wait(6);
      Look();
    }
  view.UpdateHorizontalPosition(start);
  play.Frames(2);
}

void Watcher::LookThroughLists(Driver& play) {
  std::vector<Ref<ScrollView>> lists;
  EachRunning<ScrollView>([&](ScrollView& list) {
    if (lists_.insert(&list).second) lists.emplace_back(list);
  });
  for (const auto& list : lists)
    for (const float part : {1.0f, 0.87f, 0.75f, 0.62f, 0.5f, 0.37f, 0.25f, 0.12f, 0.0f}) {
      if (!list || !list->IsRunning()) break;
      list->SetNormalized(Vec2(1 - part, part));
      play.Frames(2);
      Look();
    }
}

std::vector<std::string> Watcher::Told() const {
  std::vector<std::string> lines;
  for (const auto& [body, thing] : things_)
    if (!thing.problem.empty()) lines.push_back(thing.name + " " + thing.problem);
  for (const auto& [thing, problem] : told_) lines.push_back(thing + " " + problem);
  return lines;
}

std::ostream& operator<<(std::ostream& out, const Watcher& watcher) {
  for (const std::string& line : watcher.Told()) out << line << "\n";
  return out;
}
