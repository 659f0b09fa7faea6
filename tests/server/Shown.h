#pragma once
// Shows what a request would send.
#include "engine/core/Value.h"

template <class T> struct Shown : T {
    using T::T;
    engine::Value Body()
    {
        this->GetData(this->m_data);
        return this->m_data.GetHashtable();
    }
};
