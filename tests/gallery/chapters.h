#pragma once

#include "gallery/album.h"

namespace ravoz::gallery {

// Every screen, from the logo to the ring behind the last level.
void screens(Album::Options options);
// Every kind of game of a pack: when it has come in, after a wrong pick and after a right one.
void games(Album::Options options);
// One game as it is written in the content, by day and by night: at its start, half played, and in
// its finale. `miniGames` shows some of every kind.
void miniGame(Album::Options options, const std::string& line);
void miniGames(Album::Options options);
// Trails, ways to move, hosts and the celebration, one by one, in slow steps.
void motions(const std::filesystem::path& folder, const std::string& only);
// The living hosts of the youngest on their ways.
void walks(const std::filesystem::path& folder, const std::string& only);

}  // namespace ravoz::gallery
