#pragma once
// A pet that looks the other way is seen turning round: game/pets/pet_movement.cpp.

class PetBehaviour;

void ShowTurn(PetBehaviour& pet);  // when it has turned
