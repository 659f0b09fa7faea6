#pragma once
// The lasting connection of a player: a WebSocket that carries named events, in the frames of socket.io.
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>

class GameHost;

// Answers a request for one. It stays until either side closes it; who doesn't show a player's token isn't let in.
void OpenSocketLine(boost::beast::tcp_stream stream, boost::beast::http::request<boost::beast::http::string_body> request, GameHost& host);
