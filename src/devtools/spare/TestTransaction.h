#pragma once
// The smallest request that there is, to try the way to a server.
#include "server/TransactionLogic.h"

namespace ZT {

class TestTransaction : public Request<"test"> {
public:
    TestTransaction() { m_data.GetHashtable().Set("somedata", "Some data for you"); }
};

}
