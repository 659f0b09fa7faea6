#pragma once
// The lasting connection of a player: a WebSocket that carries named events, in the frames of socket.io.
#include <boost/beast/core/tcp_stream.hpp>
#include <string>
#include <string_view>

class GameHost;

// Answers a request for one, with the key that came with it. It stays until either side closes it; who doesn't show a player's token isn't let
// in.
void OpenSocketLine(boost::beast::tcp_stream stream, const std::string& target, std::string_view key, GameHost& host);
