#include "core/game.h"

#include <iostream>

int main() {
    quest::Game game;
    std::cout << "Questline\n";
}
