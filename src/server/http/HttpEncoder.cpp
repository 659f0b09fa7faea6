#include "server/http/HttpEncoder.h"
#include "foundation/codecs/UrlEncode.h"

std::string HttpEncoder::UrlEncode(std::string_view text, bool path) { return ZT::UrlEncode(text, path ? "/:" : ""); }
