#pragma once
// The lasting connection of a player: a WebSocket that carries named events, in the frames of socket.io.
#include <boost/beast/core/tcp_stream.hpp>
#include <string_view>

class GameHost;

// Answers this player's request for one, with the key that came with it. It stays until either side closes it, or he opens another.
void OpenSocketLine(boost::beast::tcp_stream stream, int player, std::string_view key, GameHost& host);
