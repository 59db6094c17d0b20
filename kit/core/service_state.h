#pragma once
// ServiceState: where a kit service stands, as one of its small whole-number constants. Setting a different value tells
// whoever listens; setting the same one tells nobody.

#include "engine/base/signal.h"

namespace Quillon {

class ServiceState {
 public:
  constexpr ServiceState(engine::Signal<int>& changed, int value) : changed_(changed), value_(value) {}
  ServiceState(const ServiceState&) = delete;
  operator int() const { return value_; }
  ServiceState& operator=(int value) {
    if (value == value_) return *this;
    value_ = value;
    changed_(value);
    return *this;
  }

 private:
  engine::Signal<int>& changed_;
  int value_;
};

}  // namespace Quillon
