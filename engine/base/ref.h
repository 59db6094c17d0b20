#pragma once
// Ref<T>: a handle to something that others own. It reads as none from the moment its target is
// destroyed, so nobody holds a pointer to something gone. Main thread only.

#include <functional>
#include <stdexcept>
#include <type_traits>
#include <utility>

namespace engine {

// Base of everything a Ref can point at: objects, components, and whatever else owns deferred work.
class Tracked {
 public:
  Tracked() = default;
  Tracked(const Tracked&) {}  // a copy is somebody else: it starts without watchers
  Tracked& operator=(const Tracked&) { return *this; }
  virtual ~Tracked() {
    Forget();
    if (life_ && --life_->holders == 0) delete life_;
  }

  // False from the moment of destruction on, also while the last hooks still run.
  bool IsAlive() const { return !life_ || life_->alive; }

 protected:
  // From now on every Ref to this reads as none.
  void Forget() { Life_()->alive = false; }

 private:
  template <class T>
  friend class Ref;
  struct Life {
    int holders = 1;
    bool alive = true;
  };
  Life* Life_() const {
    if (!life_) life_ = new Life;
    return life_;
  }
  mutable Life* life_ = nullptr;
};

// Thrown when a Ref that reads as none is used all the same; the engine logs it and goes on.
struct NoneError : std::logic_error {
  NoneError() : std::logic_error("used a reference whose target is gone or was never set") {}
};

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) { Take(target, target ? LifeOf(*target) : nullptr); }
  Ref(T& target) : Ref(&target) {}
  Ref(const Ref& other) { Take(other.target_, other.life_); }
  Ref(Ref&& other) noexcept : target_(std::exchange(other.target_, nullptr)), life_(std::exchange(other.life_, nullptr)) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}
  Ref& operator=(Ref other) noexcept {
    std::swap(target_, other.target_);
    std::swap(life_, other.life_);
    return *this;
  }
  ~Ref() { Drop(); }

  T* get() const { return life_ && life_->alive ? target_ : nullptr; }
  explicit operator bool() const { return get() != nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (T* target = get()) return *target;
    throw NoneError();
  }
  // Whether this was set to that very thing, even if it is already ending.
  bool WasSetTo(const T* target) const { return target_ == target; }

  friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }
  friend bool operator==(const Ref& a, std::nullptr_t) { return a.get() == nullptr; }

 private:
  using Life = Tracked::Life;
  static Life* LifeOf(const Tracked& target) { return target.Life_(); }
  void Take(T* target, Life* life) {
    target_ = target, life_ = life;
    if (life_) ++life_->holders;
  }
  void Drop() {
    if (life_ && --life_->holders == 0) delete life_;
  }
  T* target_ = nullptr;
  Life* life_ = nullptr;
};

// The owner of what belongs to no object: it lives as long as the program.
Tracked& Program();

}  // namespace engine
