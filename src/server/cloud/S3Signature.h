#pragma once
// How requests to the cloud storage prove who sends them. The secret key itself never travels.
#include <ctime>
#include <map>
#include <string>
#include <string_view>

struct S3Keys {
    std::string m_accessKeyID, m_secretKey;
};

namespace S3Signature {

using Headers = std::map<std::string, std::string>; // names in lower case

std::string HashOf(std::string_view bytes); // SHA-256, hexadecimal
std::string TimeStamp(std::time_t time);    // 20130524T000000Z
std::string DateText(std::time_t time);     // Fri, 24 May 2013 00:00:00 GMT
std::string HostOf(const std::string& url); // with a port that isn't the usual one

// The header "Authorization". Version 4 signs the given headers, "x-amz-date" and "x-amz-content-sha256" among them.
std::string Version4(const S3Keys& keys, std::string_view method, std::string_view path, const Headers& headers);
std::string Version2(const S3Keys& keys, std::string_view method, std::string_view date, std::string_view resource);

}
