// LeadingHand: shows how a pet is carried. A hand takes it by its body, leads to what it wishes for, and lets go there.

#include "game/pets/room_pet_behaviour.h"

class LeadingHand : public Component {
 public:
  static constexpr float GRIP = 0.45f, ARRIVAL = 1.7f, LET_GO = 1.95f, GONE = 2.2f, AGAIN = 3;  // seconds
  static constexpr float PRESSED = 0.86f, BOW = 0.06f;  // size while it holds; how high it carries, as a part of the screen

  Ref<Pet::RoomPetBehaviour> pet;
  FIELDS(pet)

  void OnEnabled() override { time_ = 0; }
  void OnFrame() override {
    Group* whole = Get<Group>();
    const ActionControllerBase* wish = Wish();
    const Camera* camera = Camera::Main();
    if (!whole || !camera) return;
    whole->alpha = wish ? Clamp01(std::min(time_ / 0.25f, (GONE - time_) / 0.25f)) : 0;
    if (!wish) return void(time_ = 0);
    const Vec2 from = Vec2(camera->WorldToScreen(pet->GetAnimControl()->object().ToWorld({0, 1, 0})));
    const Vec2 to = Vec2(camera->WorldToScreen(wish->object().Position() + Vec3(0, 0.9f, 0)));
    const float part = Clamp01((time_ - GRIP) / (ARRIVAL - GRIP)), smooth = part * part * (3 - 2 * part);
    const Vec2 at = Lerp(from, to, smooth) + Vec2(0, 4 * smooth * (1 - smooth) * BOW * engine::Screen::Size().y);
    object().SetPosition(Vec3(at, 0));
    const float grip = Clamp01(std::min((time_ - 0.25f) / (GRIP - 0.25f), (LET_GO - time_) / (LET_GO - ARRIVAL)));
    object().SetLocalScale(Vec3(Lerp(1.0f, PRESSED, grip)));
    time_ = time_ >= AGAIN ? 0 : time_ + Time::Delta();
  }

 private:
  const ActionControllerBase* Wish() const {
    const Pet::PetNeed* need = pet && !pet->IsBusy() ? pet->GetCurrentNeed() : nullptr;
    return need ? ActionControllerBase::GetSpecificAction(need->state) : nullptr;
  }
  float time_ = 0;
};
REGISTER_COMPONENT(LeadingHand);
