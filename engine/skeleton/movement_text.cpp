/*
 * Turns the JSON text of one movement into a Movement bound to the joints and slots of the rig.
 * Keys are gathered into a list first and become curves only when all are known, while slots,
 * order and events go straight into the movement as their key is read. Swings, steps and used
 * movements are added after that. Names are looked up in the library, which also takes the
 * problems: a mistake is reported and the reading goes on with what is left. The length is shared
 * by all these steps and may come from the text, the last key or the used movements, so their
 * order matters.
 */
#include "engine/skeleton/movement_text.h"

namespace engine {
namespace {

unsigned Bit(Channel channel) { return 1u << static_cast<int>(channel); }
constexpr int kChannelCount = static_cast<int>(Channel::Count);

}  // namespace

// Keys come before moves, because they may give the length that a loop inside this loop is fitted
// to. The length must be above 0 in the end, as AddTo divides by it for swings and steps and takes
// the rest of a division by it for loops.
std::shared_ptr<const Movement> MotionLibrary::Reader::Read(const Json& text) {
  if (!text.is_object()) return Problem("expected an object"), movement_;
  CheckWords(text, {"length", "loop", "keys", "swings", "steps", "moves"});
  movement_->loop = text.value("loop", Json(false)) == Json(true);
  hasLength_ = text.contains("length");
  movement_->length = Number(text, "length", 0);
  if (const auto keys = text.find("keys"); keys != text.end()) ReadKeys(*keys);
  if (const auto moves = text.find("moves"); moves != text.end()) ReadUses(*moves);
  if (movement_->length <= 0) movement_->length = 1;
  if (const auto swings = text.find("swings"); swings != text.end()) ReadSwings(*swings);
  if (const auto steps = text.find("steps"); steps != text.end()) ReadSteps(*steps);
  return movement_;
}

void MotionLibrary::Reader::Problem(const std::string& text) { library_.Problem(place_, text); }

void MotionLibrary::Reader::CheckWords(const Json& object, std::initializer_list<std::string_view> words) {
  for (const auto& [word, value] : object.items())
    if (std::find(words.begin(), words.end(), word) == words.end()) Problem("unknown word \"" + word + "\"");
}

// A missing word is no mistake and quietly gives `otherwise`; a word with something else than a
// number gives it too, but is reported.
float MotionLibrary::Reader::Number(const Json& object, const char* word, float otherwise) {
  const auto at = object.find(word);
  if (at == object.end()) return otherwise;
  if (at->is_number()) return at->get<float>();
  Problem(std::string(word) + ": expected a number");
  return otherwise;
}

// --- keys ---------------------------------------------------------------------------------------

void MotionLibrary::Reader::ReadKeys(const Json& text) {
  if (!text.is_array()) return Problem("keys: expected a list");
  std::vector<Key> keys;
  for (const Json& one : text) {
    const Inside inside(*this, "key " + std::to_string(keys.size() + 1));
    Key key;
    // Each key starts out at the time of the one above, so that "after" counts from there and a
    // key without a time shares it.
    key.time = keys.empty() ? 0 : keys.back().time;
    const float before = key.time;
    if (!one.is_object()) {
      Problem("expected an object");
      continue;
    }
    ReadKey(one, key);
    if (key.time < before) Problem("lies before the key above it");
    keys.push_back(std::move(key));
  }
  if (keys.empty()) return;
  // Without a length in the text the last key gives it. If that lies at 0 too, the length stays
  // open for the moves to settle.
  if (movement_->length <= 0) movement_->length = keys.back().time;
  if (keys.back().time > movement_->length + 1e-4f) Problem("the last key lies behind the length");
  MakeLines(keys);
}

void MotionLibrary::Reader::ReadKey(const Json& text, Key& key) {
  // The time and the ease have to be known before the loop below, since slots, order and events
  // take them over at once. Words that are not listed there are names of joints, groups or slots.
  ReadTime(text, key);
  const float amount = Number(text, "amount", 1);
  for (const auto& [word, value] : text.items()) {
    if (word == "at" || word == "after" || word == "ease" || word == "amount") continue;
    if (word == "rest") key.whole = true;
    else if (word == "pose") ReadPose(value, amount, key);
    else if (word == "order") ReadOrder(value, key.time);
    else if (word == "event") ReadEvents(value, key.time);
    else ReadPart(word, value, amount, key);
  }
}

void MotionLibrary::Reader::ReadTime(const Json& text, Key& key) {
  // With the key above at 0.5, an "after" of 0.2 gives 0.7. Together with an "at" of 1 it gives
  // 1.2.
  key.time = Number(text, "at", key.time) + Number(text, "after", 0);
  const auto ease = text.find("ease");
  if (ease == text.end()) return;
  const auto known = ease->is_string() ? EnumFromName<Ease>(ease->get<std::string>()) : std::nullopt;
  if (known) key.ease = static_cast<int>(*known);
  else Problem("ease: there is no " + ease->dump());
}

void MotionLibrary::Reader::ReadPose(const Json& names, float amount, Key& key) {
  // A pose speaks for the whole body: joints it doesn't name go back to rest at this key, if other
  // keys move them. Several poses in one key add up, and so do parts named beside them.
  key.whole = true;
  for (const Json& name : names.is_array() ? names : Json::array({names})) {
    const auto pose = name.is_string() ? library_.poses_.find(name.get<std::string>()) : library_.poses_.end();
    if (pose == library_.poses_.end()) {
      Problem("there is no pose " + name.dump());
      continue;
    }
    const Inside inside(*this, "pose " + pose->first);
    for (const auto& [word, value] : pose->second.json->items()) {
      if (word == "order") ReadOrder(value, key.time);
      else ReadPart(word, value, amount, key);
    }
  }
}

void MotionLibrary::Reader::ReadPart(const std::string& name, const Json& value, float amount, Key& key) {
  // The kind of value decides whether the name means a slot or a joint, not the name itself.
  // "amount" has no effect on slots.
  if (value.is_string() || (value.is_object() && (value.contains("alpha") || value.contains("look")))) return ReadSlot(name, value, key);
  const Inside inside(*this, name);
  const Change change = ReadChange(value, amount);
  for (const auto& [bone, factor] : Joints(name)) AddChange(key.changes, bone, change, factor);
}

// A bare number is a turn, a bare pair a move, and an object may name several channels. The signs
// of turns and of y are reversed on the way in: with an amount of 0.5, 30 becomes a turn of -15
// and [4, 10] a move of (2, -5). `named` remembers what was said, so that a 0 in the text still
// makes a key. "stand" and "low" are taken as they are, whatever the amount.
MotionLibrary::Reader::Change MotionLibrary::Reader::ReadChange(const Json& value, float amount) {
  Change change;
  const auto vector = [&](const Json& list, Vec2 otherwise) {
    // Inside an object one number stands for both axes, so a scale of 1.2 is the same as [1.2,
    // 1.2].
    if (list.is_number()) return Vec2(list.get<float>());
    if (list.is_array() && list.size() == 2 && list[0].is_number() && list[1].is_number())
      return Vec2(list[0].get<float>(), list[1].get<float>());
    return Problem("expected two numbers"), otherwise;
  };
  const auto rotate = [&](float degrees) { change.offset.rotate = -degrees * amount, change.named |= Bit(Channel::Rotate); };
  const auto move = [&](Vec2 by) {
    change.offset.move = Vec2(by.x, -by.y) * amount, change.named |= Bit(Channel::MoveX) | Bit(Channel::MoveY);
  };
  if (value.is_number()) return rotate(value.get<float>()), change;
  if (value.is_array()) return move(vector(value, {0, 0})), change;
  if (!value.is_object()) return Problem("expected degrees, a move or an object"), change;
  CheckWords(value, {"rotate", "move", "scale", "stand", "low"});
  if (value.contains("rotate")) rotate(Number(value, "rotate", 0));
  if (value.contains("move")) move(vector(value["move"], {0, 0}));
  if (value.contains("scale")) {
    change.offset.scale = Vec2(1, 1) + (vector(value["scale"], {1, 1}) - Vec2(1, 1)) * amount;
    change.named |= Bit(Channel::ScaleX) | Bit(Channel::ScaleY);
  }
  if (value.contains("stand")) change.offset.stand = Number(value, "stand", 0), change.named |= Bit(Channel::Stand);
  if (value.contains("low")) change.offset.low = Number(value, "low", 0), change.named |= Bit(Channel::Low);
  return change;
}

// The factor works on turns and on x alone, so that -1 mirrors a change: a turn of -15 with a move
// of (2, -5) becomes 15 with (-2, -5). When a joint is named more than once in a key, turns and
// moves add up and scales multiply, but the last word on standing and low wins.
void MotionLibrary::Reader::AddChange(Changes& changes, int bone, const Change& change, float factor) {
  Change& sum = changes[bone];
  sum.named |= change.named;
  sum.offset.rotate += change.offset.rotate * factor;
  sum.offset.move += Vec2(change.offset.move.x * factor, change.offset.move.y);
  sum.offset.scale *= change.offset.scale;
  if (change.named & Bit(Channel::Stand)) sum.offset.stand = change.offset.stand;
  if (change.named & Bit(Channel::Low)) sum.offset.low = change.offset.low;
}

// A group goes before a joint of the same name. Its members are looked up as joints only, so
// groups inside groups are not opened. Unknown names are left out, and those in elsewhere_ without
// a report.
std::vector<std::pair<int, float>> MotionLibrary::Reader::Joints(const std::string& name) {
  std::vector<std::pair<int, float>> joints;
  const auto add = [&](const std::string& joint, float factor) {
    if (const int bone = library_.FindBone(joint); bone >= 0) joints.emplace_back(bone, factor);
    else if (!library_.elsewhere_.contains(joint)) Problem("there is no joint or group \"" + joint + "\"");
  };
  const auto group = library_.groups_.find(name);
  if (group == library_.groups_.end()) return add(name, 1), joints;
  const Json& members = *group->second.json;
  if (members.is_object())
    for (const auto& [joint, factor] : members.items()) add(joint, factor.is_number() ? factor.get<float>() : 1);
  else
    for (const Json& joint : members) add(joint.is_string() ? joint.get<std::string>() : joint.dump(), 1);
  return joints;
}

// The first round finds out which channels of a joint are named in any key at all, and only these
// get a curve. The second goes through all keys once for each of them.
void MotionLibrary::Reader::MakeLines(const std::vector<Key>& keys) {
  Changes used;
  for (const Key& key : keys)
    for (const auto& [bone, change] : key.changes) used[bone].named |= change.named;
  for (const auto& [bone, use] : used) {
    for (int channel = 0; channel < kChannelCount; ++channel) {
      if (!(use.named & (1u << channel))) continue;
      Movement::Line line{bone, channel, {}};
      for (std::size_t i = 0; i < keys.size(); ++i) {
        const Key& key = keys[i];
        const auto change = key.changes.find(bone);
        const bool named = change != key.changes.end() && (change->second.named & (1u << channel));
        const Offset rest{.stand = 1};  // paws stand when at rest
        Offset offset = named ? change->second.offset : rest;
        // What is named for the first time was at rest until the key above.
        if (named && i > 0 && line.curve.IsEmpty()) line.curve.Add(keys[i - 1].time, Offset(rest)[channel], MotionCurve::kFlow);
        // A key that neither names the channel nor speaks for the whole body leaves no mark, and
        // the curve runs past it. With keys at 0, 1 and 2, a joint named only at 2 rests until 1
        // and moves from there; named at 0 and 2, it moves all the way.
        if (named || key.whole) line.curve.Add(key.time, offset[channel], key.ease);
      }
      line.curve.Finish(movement_->loop ? movement_->length : 0);
      movement_->lines.push_back(std::move(line));
    }
  }
  // Alpha curves were filled while the keys were read and wait until here for their last key.
  // Finish may run only once on each, as it would add its copies for the loop again.
  for (auto& line : movement_->slots)
    if (!line.alpha.IsEmpty()) line.alpha.Finish(movement_->loop ? movement_->length : 0);
}

// --- slots, order, events -----------------------------------------------------------------------

Movement::SlotLine& MotionLibrary::Reader::SlotLineOf(int slot) {
  for (auto& line : movement_->slots)
    if (line.slot == slot) return line;
  // The reference holds only until the next line is appended, so use it at once.
  return movement_->slots.emplace_back(Movement::SlotLine{slot, {}, {}});
}

void MotionLibrary::Reader::ReadSlot(const std::string& name, const Json& value, const Key& key) {
  const int slot = library_.FindSlot(name);
  if (slot < 0) {
    if (!library_.elsewhere_.contains(name)) Problem("there is no slot \"" + name + "\"");
    return;
  }
  const Json look = value.is_string() ? value : value.value("look", Json());
  if (look.is_string()) {
    const auto& looks = library_.rig_.slots[slot].looks;
    const auto known = std::find(looks.begin(), looks.end(), look.get<std::string>());
    int index = static_cast<int>(known - looks.begin());
    // "rest" and "none" are asked for first and so can't be reached as names of looks in the rig.
    // "rest" gives the slot no say, "none" is stored as -1.
    if (look == "rest") index = kAsBefore;
    else if (look == "none") index = -1;
    else if (known == looks.end()) return Problem(name + " has no look " + look.dump());
    SlotLineOf(slot).looks.push_back({key.time, index});
  }
  if (value.is_object() && value.contains("alpha")) SlotLineOf(slot).alpha.Add(key.time, Number(value, "alpha", 1), key.ease);
}

void MotionLibrary::Reader::ReadOrder(const Json& text, float time) {
  if (!text.is_object()) return Problem("order: expected an object");
  const auto& parts = library_.rig_.parts;
  for (const auto& [joint, front] : text.items()) {
    const int bone = library_.FindBone(joint);
    const auto part = std::find_if(parts.begin(), parts.end(), [&](const PartData& one) { return Json(one.name) == front; });
    const bool isBack = front == Json("rest");
    // A joint needs a known part to stand by, or "rest", which is stored as -1 in place of a
    // part's index.
    if (bone < 0 || (part == parts.end() && !isBack)) {
      if (!library_.elsewhere_.contains(joint)) Problem("order: there is no joint \"" + joint + "\" or no part " + front.dump());
      continue;
    }
    movement_->order.push_back({time, bone, isBack ? -1 : static_cast<int>(part - parts.begin())});
  }
}

void MotionLibrary::Reader::ReadEvents(const Json& text, float time) {
  for (const Json& one : text.is_array() ? text : Json::array({text})) {
    EventKey event;
    event.time = time;
    if (one.is_string()) {
      event.name = one.get<std::string>();
    } else if (one.is_object()) {
      CheckWords(one, {"name", "number", "text"});
      event.name = one.value("name", "");
      event.text = one.value("text", "");
      event.number = Number(one, "number", 0);
    }
    // The test for an empty name comes after the expansion, and it also catches entries that are
    // neither a string nor an object.
    event.name = library_.Expand(event.name);
    if (event.name.empty()) Problem("event: expected a name");
    else movement_->events.push_back(std::move(event));
  }
}

// --- swings, steps, other movements -------------------------------------------------------------

void MotionLibrary::Reader::ReadSwings(const Json& text) {
  if (!text.is_object()) return Problem("swings: expected an object");
  for (const auto& [name, value] : text.items()) {
    const Inside inside(*this, name);
    if (!value.is_object()) {
      Problem("expected an object");
      continue;
    }
    // The copy loses "times" and "lag", because ReadChange would report them as unknown words.
    Json change = value;
    const float times = Number(value, "times", 1), lag = Number(value, "lag", 0);
    change.erase("times"), change.erase("lag");
    const Change amounts = ReadChange(change, 1);
    for (const auto& [bone, factor] : Joints(name)) {
      Changes one;
      AddChange(one, bone, amounts, factor);
      for (int channel = 0; channel < static_cast<int>(Channel::Stand); ++channel) {
        if (!(amounts.named & (1u << channel))) continue;
        const bool isScale = channel >= static_cast<int>(Channel::ScaleX);
        // AddTo swings a scale around 1, so only the distance from 1 is kept: 1.05 becomes 0.05
        // and swings between 0.95 and 1.05.
        const float amount = one[bone].offset[channel] - (isScale ? 1 : 0);
        if (amount != 0) movement_->swings.push_back({bone, channel, amount, times, lag});
      }
    }
  }
}

void MotionLibrary::Reader::ReadSteps(const Json& text) {
  if (!text.is_object()) return Problem("steps: expected an object");
  CheckWords(text, {"stride", "lift", "ground", "roll", "begin"});
  const float stride = Number(text, "stride", 40), lift = Number(text, "lift", 14);
  // AddStep divides by the part of a round spent on the floor and by the part spent in the air, so
  // neither may become 0.
  const float ground = Clamp(Number(text, "ground", 0.6f), 0.05f, 0.95f), roll = Number(text, "roll", 20);
  const Json begins = text.value("begin", Json::object());
  // "begin" says which paws walk at all and how far into the round each one starts: 0 and 0.5 make
  // two paws take turns. The other numbers are the same for all, and factors of a group are not
  // used.
  for (const auto& [name, begin] : begins.items())
    for (const auto& [paw, factor] : Joints(name))
      movement_->steps.push_back({paw, begin.is_number() ? begin.get<float>() : 0, stride, lift, ground, roll});
}

void MotionLibrary::Reader::ReadUses(const Json& text) {
  if (!text.is_array()) return Problem("moves: expected a list");
  for (std::size_t i = 0; i < text.size(); ++i) {
    const Inside inside(*this, "move " + std::to_string(i + 1));
    ReadUse(text[i].is_string() ? Json{{"move", text[i]}} : text[i]);
  }
  // A length in the text stands. Otherwise movements that end stretch it: one of 0.8 seconds at
  // twice the speed, used at 1, needs 1.4. Loops have no end of their own and don't count.
  if (hasLength_) return;
  for (const auto& use : movement_->uses)
    if (!use.movement->loop) movement_->length = std::max(movement_->length, use.at + use.movement->length / use.speed);
}

void MotionLibrary::Reader::ReadUse(const Json& text) {
  if (!text.is_object() || !text.contains("move") || !text["move"].is_string()) return Problem("expected the name of a movement");
  CheckWords(text, {"move", "at", "for", "speed", "amount", "fade"});
  Movement::Use use;
  use.movement = library_.Find(text["move"].get<std::string>(), place_);
  if (!use.movement) return;
  use.amount = Number(text, "amount", 1);
  use.speed = Number(text, "speed", 1);
  if (!(use.speed > 0)) return Problem("speed: expected more than 0");
  use.fade = Number(text, "fade", 0);
  const float lasts = Number(text, "for", 0), own = use.movement->length;
  // A loop of 0.5 inside one of 1.8 would fit 3.6 times. It gets 4 rounds and a speed of about
  // 1.11. At least one round is kept, and a loop with "for" keeps its own speed.
  if (use.movement->loop) {
    if (lasts > 0) use.lasts = lasts;
    // A loop in a loop is stretched a little, so that it ends when the other does.
    else if (movement_->loop && movement_->length > 0)
      use.speed = own * std::max(1.0f, std::round(movement_->length * use.speed / own)) / movement_->length;
  } else {
    // For a movement that ends, "for" replaces the speed: 1 second spread over 2 runs at 0.5.
    // `lasts` follows from the speed, so that a fade is over just when the movement is.
    if (lasts > 0) use.speed = own / lasts;
    use.lasts = own / use.speed;
  }
  const Json at = text.value("at", Json(0));
  // Each time in the list gets a use of its own with the same settings, and they all share one
  // movement. Uses added before a wrong entry stay.
  for (const Json& one : at.is_array() ? at : Json::array({at})) {
    if (!one.is_number()) return Problem("at: expected seconds");
    use.at = one.get<float>();
    movement_->uses.push_back(use);
  }
}

}  // namespace engine
