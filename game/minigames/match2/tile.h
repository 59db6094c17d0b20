#pragma once
// Tile: one cell of the Match2 board: a food, a power-up, a food under ice, or a hole. It knows its cell, falls to a new one, takes a
// tap and hands it to the board, changes its kind, carries and loses ice, and bursts.

#include "game/core/words.h"

namespace Match2 {

// Only the first two mean something to the board: tiles fall through a TopEmpty cell and stop on a BottomEmpty one.
NAMED_ENUM(TileType, BottomEmpty = 0, TopEmpty, Background, PinkFish, YellowFish, PinkStar, GreenStar, YellowBone, GreenBone, SpreadBlock,
           Item1, Item2, Item3, Item4, Item5, Item6, Item7, Item8, Item9, Item10, Item11, Item12, Item13, Item14, Item15, Item16, Item17,
           Item18)
NAMED_ENUM(PowerupType, None = 0, Bomb, VerticalLine, HorizontalLine)

// What a tile bursts into, in place of its whole picture.
struct CustomTileDestroy {
  std::vector<Asset<Sprite>> sprites;
  bool overrideStartSpeed = false;
  Vec2 startSpeed{0, 0};  // least and most
  FIELDS(sprites, overrideStartSpeed, startSpeed)
};

class Level;

class Tile : public Component {
 public:
  TileType type = TileType::Item1;
  PowerupType powerupType = PowerupType::None;
  float scale = 1;
  bool isSpread = false;  // under ice
  Ref<SpriteRenderer> back;
  CustomTileDestroy customDestroy;
  FIELDS(type, powerupType, scale, isSpread, back, customDestroy)

  PowerupType destroyedByPowerup = PowerupType::None;  // whose area hit it
  int columnIndex = 0, lineIndex = 0;                  // lines below 0 wait above the board
  bool marked = false;                                 // by the board's searches

  void OnCreated() override;
  void OnPointerDown(PointerEvent&) override;

  void PrepareTile(int column, int line, float distanceBetweenTiles, Vec2 offset);  // stands there at once
  void UpdatePos(float distanceBetweenTiles, Vec2 offset, float seconds);           // falls to its cell
  void Appear(float after);                                                         // springs up there
  void UpdateIndex(int column, int line) { columnIndex = column, lineIndex = line; }
  void UpdateScale() { object().SetLocalScale(GetInitialScale()); }
  Vec3 GetInitialScale() const { return Vec3(scale); }
  bool IsNeighbour(const Tile& other) const;
  bool IsEmpty() const { return type <= TileType::TopEmpty; }
  bool IsPowerup() const { return powerupType != PowerupType::None; }
  bool IsNormal() const { return !IsEmpty() && !IsPowerup() && !isSpread; }

  void ConvertToSpread(const std::string& mask);
  void RemoveSpread();
  void ShowCracks(bool on);       // in its ice
  void Destroy(float after = 0);  // can no longer be touched at once
  void ChangeType(const Tile& kind);
  const Asset<Sprite>& GetSprite() const;
  void SetColor(Color color, float seconds);
  void Refuse();  // wobbles: not this one

 private:
  void ShowAbove(float alpha);
  void DestroyWithParticles(Object& target);
  void Burst(const std::string& particles, const std::vector<Asset<Sprite>>& sprites);
  void Vanish(Object& target);

  Vec2 basePosition_{0, 0}, newPosition_{0, 0};
  Ref<Object> spreadMask_;
};

}  // namespace Match2
